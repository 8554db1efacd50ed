import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen } from "../../console/screen";
import { FormPage, FormPageWaiting } from "../shared/form_page";
import { LinkedPage, linkedPageFrame } from "../shared/linked_page";
import { InvalidInvitation } from "./invalid_invitation";
import type { InvitationKind } from "./invitation_kind";

/** Checks an invitation before anybody signs in: it may be for somebody else than who used the device last. */
export function checkInvitationScreen(kind: InvitationKind) {
  class CheckInvitation extends LinkedPage {
    @observable accessor isInvalid = false;

    override start(): void {
      void this.#check();
    }

    async #check(): Promise<void> {
      const { params } = this.route;
      await this.signOut(kind.signOutReason);
      const invitation = await orTell(kind.check(kind.params(params)));
      if (this.signal.aborted) return;
      if (invitation && invitation.result !== "valid") {
        this.isInvalid = true;
        return;
      }
      // One that has let somebody in names no place: it leads only them on, and they have an account.
      const force_login = invitation?.place === undefined ? "signin" : "signup";
      const search = { continueUrl: kind.answerPath(params), force_login, ...kind.signUpMark };
      navService
        .goToPath("/login/", true)
        .setSearch(invitation ? search : {})
        .replace();
    }
  }

  return defineScreen(
    CheckInvitation,
    observer(function CheckInvitationScreen({ controller }) {
      return (
        <FormPage>{controller.isInvalid ? <InvalidInvitation kind={kind} /> : <FormPageWaiting />}</FormPage>
      );
    }),
    { frame: linkedPageFrame(kind.title) },
  );
}
