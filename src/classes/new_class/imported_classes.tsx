import { tell } from "../../design/dialogs/ask";
import styles from "./new_class_dialog.module.css";

const MOST_NAMES = 4;

/** Names the first ones, and counts the others. */
export function shortenNames(names: readonly string[]): string[] {
  if (names.length <= MOST_NAMES) return [...names];
  const shown = names.slice(0, MOST_NAMES);
  shown[MOST_NAMES - 1] += ` and ${names.length - MOST_NAMES} more`;
  return shown;
}

export function tellImported(names: readonly string[]): Promise<void> {
  return tell({
    title: "Import Successful!",
    message: (
      <>
        We imported the following Google Rozoruviv courses and your student rosters. Students just need to
        sign in with their Google account.
        <ul className={styles.names}>
          {shortenNames(names).map((name) => (
            <li key={name}>{name}</li>
          ))}
        </ul>
      </>
    ),
    isWide: true,
  });
}
