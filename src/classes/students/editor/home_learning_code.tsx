/*
 * Shows one student's home learning code panel: a button opens the code as a PDF, and a link
 * resets it. Opening waits for the permission check, then leaves the download to a new window.
 * Resetting asks for consent, posts the invalidation and flashes a notice if that succeeds. A
 * reset does not fetch a new code; that takes another press of the button.
 */
import { post } from "../../../core/api/request";
import type { StudentRecord } from "../../../core/records/class_info";
import { openURLInNewWindow } from "../../../core/utils/open_url";
import { orTell } from "../../../console/alerts/or_tell";
import { Button } from "../../../design/core/button";
import { Link } from "../../../design/core/link";
import { useOneAtATime } from "../../../core/utils/one_at_a_time";
import { ask, flash } from "../../../design/dialogs/ask";
import { serviceText } from "../../../design/text/service_text";
import { t } from "../../../strings";
import { mayGetHomeLearningCodes } from "../../codes/home_learning/home_learning_right";
import styles from "./editor_pages.module.css";

type Student = Pick<StudentRecord, "person_id" | "display_name">;

/** With it the student signs in at home, and sees only what is their own. */
export function HomeLearningCode({ student: { person_id, display_name: name } }: { student: Student }) {
  const { isBusy, run } = useOneAtATime();
  const open = async () => {
    if (!(await mayGetHomeLearningCodes())) return;
    // The id becomes part of a query string, so an id like "a&b" has to turn into "a%26b" to
    // remain one parameter. The reset sends it unencoded, in the request body.
    const student_id = encodeURIComponent(person_id);
    openURLInNewWindow(`/api/auth/home_student_login_codes/student?student_id=${student_id}&format=pdf`);
  };
  const reset = async () => {
    const isSure = await ask({
      title: "Reset Home Learning Code",
      message: `If ${name}'s home learning code has been compromised, use this option to reset their code. You can get a new code for ${name} by clicking the "Get Home Learning Code" button.`,
      ok: "Reset Code",
      tone: "DANGER",
    });
    if (!isSure) return;
    const path = "/api/auth/home_student_login_codes/invalidate/student";
    // A falsy result, as from a request that failed, skips the notice. isBusy disables the reset
    // link only, so the PDF can still be opened meanwhile.
    const isDone = await run(() => orTell(post(path, { student_id: person_id })));
    if (isDone) void flash("Home Learning Code Reset", 3000);
  };
  return (
    <div className={styles.code}>
      <p>{serviceText(t("studentEditor:learningCodesP1"))}</p>
      <p>{t("studentEditor:learningCodesP2", { name })}</p>
      <p className={styles.warning}>{t("studentEditor:learningCodesP3")}</p>
      <Button variant="contained" onClick={() => void open()}>
        {t("studentEditor:getCode")}
      </Button>
      <Link disabled={isBusy} onClick={() => void reset()}>
        {t("studentEditor:resetMessage", { name })}
      </Link>
    </div>
  );
}
