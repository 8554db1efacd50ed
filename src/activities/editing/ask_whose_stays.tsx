/*
 * Shows what a colleague has written in the given fields and asks whose version stays. Each field
 * becomes a labelled entry in the message, with its text prepared by textOf.
 */
import { choose } from "../../design/dialogs/ask";
import styles from "./editing.module.css";
import { WRITTEN_FIELDS, type Written, type WrittenField } from "./written_fields";

/** Two teachers have written in the same fields. Nothing where the page took the question away. */
export function askWhoseStays(
  fields: readonly WrittenField[],
  theirs: Written,
): Promise<"mine" | "theirs" | undefined> {
  return choose(
    {
      title: "This has changed. Please look at it again.",
      message: (
        <>
          A colleague has written meanwhile:
          <dl className={styles.theirs}>
            {fields.map((field) => (
              <div key={field}>
                <dt>{WRITTEN_FIELDS[field]}</dt>
                <dd dir="auto">{textOf(field, theirs)}</dd>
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

function textOf(field: WrittenField, theirs: Written): string {
  // Emptiness is checked first, so a missing "audio_instructions_url" reads "(nothing)", and one
  // with a value reads "another one" instead of showing the address.
  if (!theirs[field]) return "(nothing)";
  return /_(id|url)$/.test(field) ? "another one" : theirs[field];
}
