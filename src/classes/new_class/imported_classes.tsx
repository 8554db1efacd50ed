import { tell } from "../../design/dialogs/ask";
import { ShortList } from "../../design/text/short_list";
import styles from "./new_class_dialog.module.css";

export function tellImported(names: readonly string[], awaited: readonly string[]): Promise<boolean> {
  return tell({
    title: "Import Successful!",
    message: (
      <>
        We imported the following Google Rozoruviv courses and your student rosters. Students just need to
        sign in with their Google account.
        <ShortList entries={names} most={4} className={styles.names} />
        <StillToCome names={awaited} />
      </>
    ),
    isWide: true,
  });
}

/**
 * Nobody's account comes under a teacher by a list alone. The join code lets everybody in; signing in at Google brings only
 * some of them, as guests.
 */
export function StillToCome({ names }: { names: readonly string[] }) {
  if (!names.length) return null;
  return (
    <div className={styles.awaited}>
      These students have an account already:
      <ShortList entries={names} most={10} className={styles.names} />
      They join once they enter the join code of your class. A school that looks after their account goes on
      doing so.
    </div>
  );
}
