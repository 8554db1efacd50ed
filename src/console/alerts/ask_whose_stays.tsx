/*
 * Shows the other person's version of the contested fields, label by label, and asks which version
 * is kept. It only returns the answer; saving or dropping either text is left to the caller.
 */
import { choose } from "../../design/dialogs/ask";
import styles from "./ask_whose_stays.module.css";

/** Two people have written in the same fields. Nothing where the page took the question away. */
export function askWhoseStays(
  theirs: readonly (readonly [label: string, text: string])[],
): Promise<"mine" | "theirs" | undefined> {
  // The keys of the choices are the very words the promise resolves to.
  return choose(
    {
      title: "This has changed. Please look at it again.",
      message: (
        <>
          A colleague has written meanwhile:
          <dl className={styles.theirs}>
            {theirs.map(([label, text]) => (
              <div key={label}>
                <dt>{label}</dt>
                <dd dir="auto">{text || "(nothing)"}</dd>
              </div>
            ))}
          </dl>
        </>
      ),
      isWide: true,
    },
    {
      theirs: { text: "Use Theirs", tone: "NEUTRAL" },
      mine: { text: "Keep Mine", tone: "NEUTRAL", autoFocus: true },
    },
  );
}
