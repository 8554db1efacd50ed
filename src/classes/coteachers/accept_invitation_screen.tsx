/*
 * Asks a signed-in person whether to become a teacher of a class, and sends the answer. The
 * controller first validates the invitation from the route's token and class id, then posts a yes
 * or no for the same pair. Its three observable fields drive the view: invitation is what the
 * server says, answering is the choice under way, and result is the choice that went through. A
 * failure in either request is told first and then leads to the account's home.
 */
import { observable, observableRef, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { FormPage, FormPageWaiting, LinkedPage } from "../../accounts";
import { accountService } from "../../console/account/account_service";
import { tellError } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen } from "../../console/screen";
import { get, post } from "../../core/api/request";
import type { CoteacherInvitation } from "../../core/records/classes";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { refreshDashboard } from "../refresh_dashboard";
import { InvalidInvitation } from "./invalid_invitation";
import styles from "./teachers.module.css";

/** Lets somebody who is signed in become a teacher of the class, or not. */
class AcceptInvitationController extends LinkedPage {
  protected override readonly title = "Add Co-Teacher";
  /**
   * Only the reference is observed: the reply is set as a whole and its fields are not changed
   * here. Undefined means it hasn't come yet.
   */
  @observableRef accessor invitation: CoteacherInvitation | undefined = undefined;
  /** The answer that is on its way. */
  @observable accessor answering: "accepted" | "rejected" | undefined = undefined;
  /**
   * Set only after everything that belongs to the answer has succeeded, unlike answering, which is
   * set before the request.
   */
  @observable accessor result: "accepted" | "rejected" | undefined = undefined;
  /**
   * Sent with both requests, so the answer is for the very invitation that was validated. The
   * class id also leads to the class afterwards.
   */
  readonly #place = {
    token: this.route.params.token ?? "",
    invite_to_class_id: this.route.params.classId ?? "",
  };

  override start(): void {
    super.start();
    // Not awaited: the screen shows its waiting view until the reply is set.
    get<CoteacherInvitation>("/api/class/validate_coteacher_invitation", this.#place).then(
      (reply) => runInAction(() => (this.invitation = reply)),
      (error: unknown) => void this.#leaveAfter(error),
    );
  }

  answer = async (answer: "accepted" | "rejected"): Promise<void> => {
    // One answer per visit. The field is never cleared, so the buttons stay disabled while an
    // error is being told, and a second press does nothing.
    if (this.answering) return;
    runInAction(() => (this.answering = answer));
    try {
      const params = { ...this.#place, is_accepted: answer === "accepted" };
      await post("/api/class/process_coteacher_invitation", params);
      // A rejection changes neither role nor classes, so it skips both steps. After a yes the role
      // is switched before the dashboard is refreshed.
      if (answer === "accepted") {
        await accountService.setCurrentRole("teacher");
        // The class is theirs even where the menus don't follow yet.
        await refreshDashboard();
      }
      runInAction(() => (this.result = answer));
    } catch (error) {
      // Failures of the post, the role change and the refresh all end here, and result stays
      // undefined.
      await this.#leaveAfter(error);
    }
  };

  async #leaveAfter(error: unknown): Promise<void> {
    await tellError(error);
    // Telling the error may take a while. Whoever has left the screen by then is not pulled away
    // from where they are now.
    if (!this.hasLeft) navService.goToAccountHome();
  }

  goToClass = (): void => {
    navService.goToPath(`/class/${encodeURIComponent(this.#place.invite_to_class_id)}`, true);
  };
}

type Props = { controller: AcceptInvitationController };

/**
 * The order of the checks matters. The own result comes first, because the invitation keeps its
 * old state after an answer and would otherwise bring the question back. Then come the missing
 * reply, the invalid invitation and the one already accepted; what remains is an open question.
 */
const Question = observer(function Question({ controller }: Props) {
  const { answer, answering, goToClass, invitation, result } = controller;
  const name = invitation?.class?.name;
  if (result === "accepted") {
    return (
      <>
        <p>Great! You are now a teacher in {name}.</p>
        <Button variant="contained" color="primary" onClick={goToClass}>
          Go to your new class
        </Button>
      </>
    );
  }
  if (result === "rejected") {
    return (
      <>
        <p>You have rejected the invitation.</p>
        <Button variant="contained" color="primary" onClick={() => navService.goToAccountHome()}>
          Go to your classes
        </Button>
      </>
    );
  }
  if (!invitation) return <FormPageWaiting />;
  if (invitation.result === "invalid") return <InvalidInvitation />;
  // Differs from the result above: here the server reports that the person was a teacher of the
  // class before this visit.
  if (invitation.result === "added") {
    return (
      <>
        <p>You are already a teacher in {name}.</p>
        <Button variant="contained" color="primary" onClick={goToClass}>
          Back to {name}
        </Button>
      </>
    );
  }
  // Gives the spinner only to the button that was pressed, while both are disabled. After "No",
  // busy("rejected") is the spinner and busy("accepted") is false, which draws nothing.
  const busy = (own: typeof answering) =>
    answering === own && <CircularProgress size={18} color="inherit" aria-hidden />;
  return (
    <>
      <p>
        {invitation.inviter?.display_name} has invited you to become a teacher of {name}. Would you like to
        accept the invitation?
      </p>
      <div className={styles.answers}>
        <Button
          variant="contained"
          color="error"
          disabled={answering !== undefined}
          startIcon={busy("rejected")}
          onClick={() => void answer("rejected")}
        >
          No
        </Button>
        <Button
          variant="contained"
          color="secondary"
          disabled={answering !== undefined}
          startIcon={busy("accepted")}
          onClick={() => void answer("accepted")}
        >
          Yes
        </Button>
      </div>
    </>
  );
});

export default defineScreen(
  AcceptInvitationController,
  observer(function AcceptInvitationScreen({ controller }) {
    return (
      <FormPage title={controller.invitation?.class?.name}>
        <Question controller={controller} />
      </FormPage>
    );
  }),
);
