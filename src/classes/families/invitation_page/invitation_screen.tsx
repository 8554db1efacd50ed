/*
 * Draws what an InvitationController has found out about an invitation or a scanned code. The
 * controller's state picks one view: waiting, trying again, an ended link or the form. The form
 * hands what is typed to the controller, which chooses the request, and then tells it to go on.
 */
import { observer } from "mobx-react-lite";
import { EndedLink, FamilyLogin, FormPage, FormPageWaiting } from "../../../accounts";
import { TryAgain } from "../../../console/elements/try_again";
import { defineScreen } from "../../../console/screen";
import { Alert } from "../../../design/core/alert";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { t } from "../../../strings";
import { InvitationController } from "./invitation_controller";
import styles from "./invitation_screen.module.css";

type Props = { controller: InvitationController };

export default defineScreen(
  InvitationController,
  observer(function InvitationScreen({ controller }) {
    // Called as a function and not rendered as a component, so what it reads of the controller is
    // tracked by this observer.
    return <FormPage>{contentOf(controller)}</FormPage>;
  }),
  {
    frame: () => ({
      title: [{ image: IMAGE_PATHS.kivora_linear, imageAltText: t("common:kivoraLogoAriaLabel") }],
      hidesAccount: true,
      isWhite: true,
    }),
  },
);

function contentOf(controller: InvitationController) {
  switch (controller.state) {
    case "loading":
      return <FormPageWaiting />;
    case "unreachable":
      // load can be passed as it stands, being an arrow function; it goes back to "loading" and
      // starts over.
      return <TryAgain onClick={controller.load} />;
    case "invalid":
      return (
        <EndedLink title="This invitation is not valid">
          Please contact your teacher for a new invitation.
        </EndedLink>
      );
    case "left":
      return (
        <Left name={controller.studentName}>You've been removed from {controller.studentName}'s journal</Left>
      );
    // Reached by a link that declines an invitation declined earlier. Without decline in the
    // route, the same invitation is "invalid".
    case "leftBefore":
      return (
        <Left name={controller.studentName}>
          You've already removed yourself from {controller.studentName}'s journal.
        </Left>
      );
    case "form":
      // A spell of "loading" takes the form away, so the one that follows is new and starts from
      // the current initialForm.
      return <Form controller={controller} />;
  }
}

function Left({ name, children }: { name: string; children: React.ReactNode }) {
  return (
    <>
      <img src={IMAGE_PATHS.EMPTY_STATES.parent} alt="" className={styles.picture} />
      <EndedLink title={children}>If you want to reconnect, reach out to {name}'s teacher.</EndedLink>
    </>
  );
}

/**
 * An observer of its own, since the screen's doesn't track what a child component reads. After a
 * scanned code invitation is null: no address is filled in, and registration is offered.
 */
const Form = observer(function Form({ controller }: Props) {
  const { invitation, hasAccount, isAccepted, initialForm } = controller;
  return (
    <>
      {hasAccount && (
        <Alert severity="info">
          Welcome back! <strong>{invitation?.email}</strong> is already linked to an account. Sign in below.
        </Alert>
      )}
      <FamilyLogin
        initialEmail={invitation?.email}
        initialState={initialForm}
        invitation={invitation?.family_invite_id}
        signupParams={{ role: "parent" }}
        onAcceptInvite={controller.createAccount}
        loginRequest={controller.signIn}
        showRegistrationOption={!hasAccount}
        onLogin={(result) => void controller.goOn(result)}
      />
      {isAccepted && <p>Somebody else? Please ask the teacher for an invitation of your own.</p>}
    </>
  );
});
