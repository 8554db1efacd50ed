/*
 * Builds the screen on which somebody signed in answers an invitation; the kind supplies the
 * requests, the wording and the place to go to. The controller checks the invitation at the start,
 * sends the answer, and brings the role in line with it. Question shows what follows from two
 * observables: the checked invitation and the result of answering. Errors that end the matter are
 * told first and then lead home, unless the person has moved on.
 */
import { observable, observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { setCurrentRole } from "../../console/account/switch_account";
import { accountStore } from "../../core/account/account_store";
import { tellError } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { defineScreen } from "../../console/screen";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { FormPage, FormPageWaiting } from "../shared/form_page";
import { LinkedPage, linkedPageFrame } from "../shared/linked_page";
import styles from "./answer_invitation.module.css";
import { InvalidInvitation } from "./invalid_invitation";
import type { Invitation, InvitationKind } from "./invitation_kind";

type Answer = "accepted" | "rejected";

/** Lets somebody who is signed in accept an invitation, or not. */
export function answerInvitationScreen(kind: InvitationKind) {
  // Declared inside the function, so each kind gets a controller class of its own that reads kind
  // directly.
  class AnswerInvitation extends LinkedPage {
    @observableRef accessor invitation: Invitation | undefined = undefined;
    @observable accessor result: Answer | undefined = undefined;
    readonly #params = kind.params(this.route.params);
    /**
     * Called while the controller is made, so that it remembers this place and can later say
     * whether the person is still there.
     */
    readonly #isHere = watchPlace();

    override start(): void {
      kind.check(this.#params).then(
        (invitation) => (this.invitation = invitation),
        (error: unknown) => void this.#leaveAfter(error),
      );
    }

    /**
     * The answer is also the key under which asking is busy; the buttons compare busyWith with it.
     */
    answer = (answer: Answer): Promise<void> => this.asking.run(() => this.#answer(answer), answer);

    async #answer(answer: Answer): Promise<void> {
      try {
        await post(kind.processPath, { ...this.#params, is_accepted: answer === "accepted" });
      } catch (error) {
        // Either way the result stays undefined. With asksAgain the question remains and can be
        // answered once more; otherwise the person is led home after the message.
        return kind.asksAgain ? void tellError(error) : this.#leaveAfter(error);
      }
      if (answer === "accepted") {
        // A role counts only once the account is known to have it. What fails here changes nothing about the answer.
        await refreshDashboardInfo();
        // Stands between two refreshes: the first makes the new role known, the second loads the
        // dashboard again under that role.
        await setCurrentRole(kind.role);
        await refreshDashboardInfo();
      } else if (accountStore.isTeacher() && accountStore.currentRole !== "teacher") {
        // Whoever declines and is a teacher, but is in another role at the moment, is put back
        // into the teacher role. Others keep their role.
        await setCurrentRole("teacher");
        await refreshDashboardInfo();
      }
      // Set last, so the page with the button to go on appears only after the role has been
      // changed.
      this.result = answer;
    }

    async #leaveAfter(error: unknown): Promise<void> {
      await tellError(error);
      // Asked after the message is closed, not before: the person may have followed another way
      // while it was open, and must not be pulled back home.
      if (this.#isHere()) navService.goToAccountHome();
    }

    goToPlace = (): void => {
      navService.goToPath(kind.placePath(this.route.params), true);
    };
  }

  const Question = observer(function Question({ controller }: { controller: AnswerInvitation }) {
    const { answer, asking, goToPlace, invitation, result } = controller;
    const go = (text: string, onClick: () => void) => (
      <Button variant="contained" onClick={onClick}>
        {text}
      </Button>
    );
    // Covers a failed check too, since the invitation then stays undefined behind the message.
    if (!invitation) return <FormPageWaiting />;
    const { place, inviter } = invitation;
    // The own answer is looked at before invitation.result, which still says "valid" after
    // answering and would bring the question back.
    if (result === "accepted") {
      return (
        <>
          <p>
            Great! You are now {kind.roleName} in {place}.
          </p>
          {go(kind.goToPlace, goToPlace)}
        </>
      );
    }
    if (result === "rejected") {
      return (
        <>
          <p>You have rejected the invitation.</p>
          {go(kind.goHome, () => void navService.goToAccountHome())}
        </>
      );
    }
    if (invitation.result === "added") {
      return (
        <>
          <p>
            You are already {kind.roleName} in {place}.
          </p>
          {go(`Back to ${place}`, goToPlace)}
        </>
      );
    }
    // Anything that is neither "added" nor "valid" counts as invalid, including results not named
    // here; "email_mismatch" only changes the explanation.
    if (invitation.result !== "valid") {
      return <InvalidInvitation kind={kind} isForOther={invitation.result === "email_mismatch"} />;
    }
    // While one answer is on its way both buttons are disabled, but only the pressed one shows
    // that it is busy.
    const button = (own: Answer, text: string, color: "error" | "secondary") => (
      <Button
        variant="contained"
        color={color}
        disabled={asking.isBusy}
        isBusy={asking.busyWith === own}
        onClick={() => void answer(own)}
      >
        {text}
      </Button>
    );
    return (
      <>
        <p>
          {inviter ? `${inviter} has invited you` : "You have been invited"} to become {kind.roleName} of{" "}
          {place}. Would you like to accept the invitation?
        </p>
        <div className={styles.answers}>
          {button("rejected", "No", "error")}
          {button("accepted", "Yes", "secondary")}
        </div>
      </>
    );
  });

  return defineScreen(
    AnswerInvitation,
    observer(function AnswerInvitationScreen({ controller }) {
      return (
        <FormPage title={controller.invitation?.place}>
          <Question controller={controller} />
        </FormPage>
      );
    }),
    { frame: linkedPageFrame(kind.title) },
  );
}
