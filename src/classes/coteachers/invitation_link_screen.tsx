/*
 * Takes somebody who opened an invitation link through sign-out and a check with the service, then
 * on to the login page. The screen shows a waiting page until the check marks the invitation as
 * invalid; otherwise the controller replaces the screen by navigating.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { FormPage, FormPageWaiting, LinkedPage } from "../../accounts";
import { orTell } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen } from "../../console/screen";
import { get } from "../../core/api/request";
import type { CoteacherInvitation } from "../../core/records/classes";
import { InvalidInvitation } from "./invalid_invitation";

/** Checks an invitation before anybody signs in: it may be for somebody else than who used the device last. */
class InvitationLinkController extends LinkedPage {
  protected override readonly title = "Add Co-Teacher";
  @observable accessor isInvalid = false;

  override start(): void {
    super.start();
    void this.#check();
  }

  async #check(): Promise<void> {
    const { classId = "", token = "" } = this.route.params;
    // Awaited before the check, so that the request no longer runs under the account that was
    // signed in.
    await this.signOut("validate_coteacher_invitation");
    const params = { token, invite_to_class_id: classId };
    const reply = await orTell(get<CoteacherInvitation>("/api/class/validate_coteacher_invitation", params));
    // Whoever left during the waiting must not be pulled to the login page.
    if (this.hasLeft) return;
    if (reply?.result === "invalid") {
      runInAction(() => (this.isInvalid = true));
      return;
    }
    const [id, code] = [classId, token].map(encodeURIComponent);
    const search = {
      continueUrl: `/class/${id}/accept_coteacher_invitation/${code}`,
      force_login: "signup",
      is_coteacher: "1",
    };
    // After a failed check there is no reply: login opens without the search, so it doesn't lead
    // on to an invitation that nobody has confirmed.
    navService
      .goToPath("/login/", true)
      .setSearch(reply ? search : {})
      .replace();
  }
}

export default defineScreen(
  InvitationLinkController,
  observer(function InvitationLinkScreen({ controller }) {
    return <FormPage>{controller.isInvalid ? <InvalidInvitation /> : <FormPageWaiting />}</FormPage>;
  }),
);
