import { tell } from "../../design/dialogs/ask";
import { ShortList } from "../../design/text/short_list";
import styles from "./new_class_dialog.module.css";

export function tellImported(names: readonly string[]): Promise<boolean> {
  return tell({
    title: "Import Successful!",
    message: (
      <>
        We imported the following Google Rozoruviv courses and your student rosters. Students just need to
        sign in with their Google account.
        <ShortList entries={names} most={4} className={styles.names} />
      </>
    ),
    isWide: true,
  });
}
