/*
 * Draws the buttons from which somebody picks a role and passes each choice to the controller.
 * Teacher, family and administrator put a role into the address, while student leads to a page of
 * its own. Which of them appear depends on the native app's settings, an LTI session, a waiting
 * post and the mobile webview. Nothing is kept here: the page redraws from observed state alone.
 */
import { observer } from "mobx-react-lite";
import { BackButton } from "../../console/elements/square_buttons";
import { goBack } from "../../console/frame/page_actions";
import { settingsStore } from "../../core/api/settings";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { Right } from "../../design/icons/right";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { drawing } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import { TermsLinks } from "../shared/terms_line";
import { Explanation } from "./explanation";
import type { LoginController } from "./login_controller";
import styles from "./role_choice.module.css";

/** The first thing that one sees of Kivora. */
export const RoleChoice = observer(function RoleChoice({ page }: { page: LoginController }) {
  // Without settings of a native app this is undefined, which counts as no, and teachers and
  // students keep their buttons.
  const isFamilyApp = settingsStore.nativeAppConfig?.isFamilyApp;
  const isForFamilies = !page.isLtiSession && !page.isForPost;
  // Builds on the condition above, so whatever hides the family button hides this link too. The
  // mobile webview hides the link alone.
  const isForAdministrators = isForFamilies && !isMobileWebviewApp();
  return (
    <div className={styles.page}>
      {page.isAddingAccount && <BackButton className={styles.back} onClick={goBack} />}
      <Explanation page={page} />
      <h1 className={styles.logo}>
        <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} />
      </h1>
      {page.isForPost && <h2 className={styles.reason}>Sign in to Kivora to create your post</h2>}
      <div className={styles.roles}>
        {!isFamilyApp && (
          <>
            <Role
              picture="sign_in_teacher"
              testId=":login-teacher-role"
              onClick={() => page.chooseRole("teacher")}
            >
              {t("signIn:teacherText")}
            </Role>
            <Role
              picture="sign_in_student"
              testId=":login-student-role"
              onClick={() => page.clickedShowStudentSignInForm()}
            >
              {t("signIn:studentText")}
            </Role>
          </>
        )}
        {isForFamilies && (
          <Role
            picture="sign_in_family"
            testId=":login-family-role"
            instrument="OpenFamilyLogin"
            onClick={() => page.chooseRole("parent")}
          >
            {t("signIn:familyText")}
          </Role>
        )}
        {isForAdministrators && (
          <Link
            className={styles.administrator}
            testId=":login-kvc-admin-role"
            onClick={() => page.chooseRole("org_admin")}
          >
            {t("signIn:kcAdministratorLink")}
          </Link>
        )}
      </div>
      <img src={drawing("sign_in_shelf")} alt="" className={styles.shelf} />
      <Footer page={page} />
    </div>
  );
});

/**
 * Handlers, test ids and tracking names reach the button through the spread. The class stands
 * after it and wins over one that a caller passes. The picture has an empty alt text because the
 * name beside it already says the role.
 */
function Role({ picture, children, ...props }: ButtonBaseProps & { picture: string }) {
  return (
    <ButtonBase {...props} className={styles.role}>
      <img src={drawing(picture)} alt="" width={64} height={64} />
      <span className={styles.name}>{children}</span>
      <Right className={styles.arrow} />
    </ButtonBase>
  );
}

const Footer = observer(function Footer({ page }: { page: LoginController }) {
  // While the flag has no value it counts as on, so only a falsy value such as false hides the
  // link. page.hasFlags must hold as well.
  const hasLibrary = flagStore.value("enable-public-activity-library") ?? true;
  return (
    <footer className={styles.footer}>
      <span>
        <TermsLinks />
      </span>
      {page.hasFlags && hasLibrary && (
        <Link
          className={styles.library}
          href="#/activities"
          // The phone app shows the sign-in page alone: the library is for its browser.
          target={isMobileWebviewApp() ? "_blank" : undefined}
          testId=":link-activity-library"
        >
          {t("signIn:browseClassActivities")}
        </Link>
      )}
    </footer>
  );
});
