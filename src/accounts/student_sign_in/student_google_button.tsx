/*
 * Ties the shared Google button to the student page: it looks busy during the Google attempt and
 * is locked during any. A click has the page fetch a token, while a token that the button itself
 * delivers goes straight to `takeGoogleToken`.
 */
import { observer } from "mobx-react-lite";
import { t } from "../../strings";
import { GoogleButton } from "../shared/provider_buttons";
import type { StudentLoginController } from "./student_login_controller";

interface Props {
  page: StudentLoginController;
}

export const StudentGoogleButton = observer(function StudentGoogleButton({ page }: Props) {
  const { work } = page;
  return (
    <GoogleButton
      testId=":student-sign-in-google"
      isBusy={work.task === "google"}
      disabled={work.isBusy}
      onClick={() => void page.clickedGoogleLogin()}
      onToken={page.takeGoogleToken}
    >
      {t("signIn:signInWithGoogle")}
    </GoogleButton>
  );
});
