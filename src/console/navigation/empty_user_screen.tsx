import { observer } from "mobx-react-lite";
import { buildSettings } from "../../core/build_settings";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { drawing } from "../../design/pictures/picture_address";
import { useText } from "../../strings";
import { OnboardingVideo } from "../elements/onboarding_video";
import { defineScreen } from "../screen";
import { EmptyUserController } from "./empty_user_controller";
import styles from "./empty_user_screen.module.css";
import { NoChildren } from "./no_children";

type Props = { controller: EmptyUserController };

export default defineScreen(
  EmptyUserController,
  observer(function EmptyUserScreen({ controller }) {
    const isLoading = controller.isLeaving || controller.isLoading;
    const isNewTeacher = controller.isTeacherWithoutArchivedClasses && !isLoading;
    const otherRoles = controller.otherRoles.map((role) => (
      <Button key={role} color="primary" onClick={() => controller.switchRole(role)}>
        Click here to switch to {controller.displayNameForRole(role)} account.
      </Button>
    ));
    if (isNewTeacher) {
      return (
        // Of its own, or it would grow out of the small one that waits.
        <div key="welcome" className={styles.welcome}>
          <div className={styles.beginning}>
            <NewTeacher controller={controller} />
            {otherRoles}
          </div>
          <OnboardingVideo />
        </div>
      );
    }
    return (
      <div className={styles.screen}>
        {isLoading ? (
          <CircularProgress size={56} aria-label="Loading" />
        ) : (
          <>
            <NothingActive controller={controller} />
            {otherRoles}
          </>
        )}
      </div>
    );
  }),
);

function NewTeacher({ controller }: Props) {
  return (
    <>
      <h1>
        {controller.hasSignupActivity
          ? "You need to create a class to view your activity."
          : "You don't have any classes yet."}
      </h1>
      <Button variant="contained" size="large" onClick={controller.openCreateClassModal}>
        Create your first class!
      </Button>
      <LibraryButton controller={controller} />
    </>
  );
}

function NothingActive({ controller }: Props) {
  const t = useText("accountSettingsMenu");
  switch (controller.currentRole) {
    case "teacher":
      return (
        <>
          <img src={drawing("archived")} alt="" />
          <h1>You don't have any active classes associated with your account.</h1>
          <Button variant="contained" size="large" onClick={controller.openArchiveClassesModal}>
            Restore Archived Class
          </Button>
          <Button variant="outlined" onClick={controller.openCreateClassModal}>
            Create New Class
          </Button>
          <LibraryButton controller={controller} />
        </>
      );
    case "student":
      return (
        <>
          <img src={drawing("student")} alt="" />
          <h1>You aren't connected to any classes yet.</h1>
          <Button variant="contained" size="large" onClick={controller.showJoinClassModal}>
            Enter Student Code
          </Button>
        </>
      );
    case "org_admin":
      return (
        <>
          <img src={drawing("school_directory")} alt="" />
          <h1>{t("accountSettingsMenu:noSchools")}</h1>
          <Button
            variant="contained"
            size="large"
            onClick={() => openURLInNewWindow(buildSettings.supportRequestUrl)}
          >
            {t("leftNavPanel:contact")}
          </Button>
        </>
      );
    default:
      return <NoChildren />;
  }
}

function LibraryButton({ controller }: Props) {
  if (!controller.canAccessActivityLibrary) return null;
  return (
    <Button variant="outlined" size="small" color="primary" onClick={controller.goToMyActivityLibrary}>
      Visit Activity Library
    </Button>
  );
}
