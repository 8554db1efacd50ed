/*
 * Shows the page on which a student signs in, creates an account or joins a class, as states of a
 * single `StudentLoginController`. The bar stays on top, while the part below follows `pageState`,
 * or gives way to a spinner as long as `scanner.reading` is busy. The views hold no state of their
 * own: they read the controller and hand clicks and typed text back to it.
 */
import { observer } from "mobx-react-lite";
import { BackButton } from "../../console/elements/square_buttons";
import { defineScreen } from "../../console/screen";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { ClassCodeBox } from "./class_code_box";
import { StudentLoginController, TITLES } from "./student_login_controller";
import { StudentSignInForm } from "./student_sign_in_form";
import { StudentSignUpForm } from "./student_sign_up_form";
import styles from "./student_login_screen.module.css";

export default defineScreen(
  StudentLoginController,
  observer(function StudentLoginScreen({ controller: page }) {
    return (
      <>
        <Bar page={page} />
        {page.scanner.reading.isBusy ? (
          <CircularProgress className={styles.waiting} />
        ) : (
          <State page={page} />
        )}
      </>
    );
  }),
  {
    // The window title and the heading in `Bar` come from the same entry of `TITLES`, so a new
    // state needs both texts there.
    frame: ({ pageState }) => ({
      fillsWindow: true,
      isWhite: true,
      windowTitle: { i18nKey: TITLES[pageState].windowTitle },
    }),
  },
);

const Bar = observer(function Bar({ page }: { page: StudentLoginController }) {
  // The back button is missing only in the state `sign_in` without `hasWayBack`. In the other
  // states it is there even then, as they can be left for an earlier one.
  return (
    <header className={styles.bar}>
      <div>{(page.hasWayBack || page.pageState !== "sign_in") && <BackButton onClick={page.goBack} />}</div>
      <h1 className={joinClasses(styles.title, page.pageState !== "sign_in" && styles.longTitle)}>
        <img src={IMAGE_PATHS.girl_emoji} alt="" width={28} height={28} />
        {t(TITLES[page.pageState].title)}
        <img src={IMAGE_PATHS.boy_emoji} alt="" width={28} height={28} />
      </h1>
    </header>
  );
});

const State = observer(function State({ page }: { page: StudentLoginController }) {
  switch (page.pageState) {
    case "new_email":
      return <StudentSignUpForm page={page} />;
    case "connect_class":
      return (
        <div className={styles.content}>
          <ClassCodeBox
            id="class_code_google"
            autoFocus
            code={page.inputData.classCodeGoogle}
            onChange={(code) => (page.inputData.classCodeGoogle = code)}
            isBusy={page.work.task === "join"}
            onSubmit={page.clickedConnectClass}
          />
        </div>
      );
    // Takes `sign_in`, and with it whatever state has no case above.
    default:
      return <StudentSignInForm page={page} />;
  }
});
