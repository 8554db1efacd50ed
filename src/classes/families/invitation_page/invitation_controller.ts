import { observable, observableRef, runInAction } from "mobx";
import { signOut } from "../../../console/account/sign_out";
import { accountStore } from "../../../core/account/account_store";
import { loginService, openOwnAddress, type LoginRequest } from "../../../accounts";
import { tellError } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import {
  confirmChild,
  connectChild,
  readFamilyCode,
  type ScannedChild,
  tellThatTeacherDecides,
} from "../../../console/scan/connect_child";
import { ScreenController } from "../../../console/screen";
import { BackendError } from "../../../core/api/api_error";
import { get, post } from "../../../core/api/request";
import { loggingService } from "../../../core/logging/logging_service";
import { FamilyInviteStatus } from "../../../core/records/enums";
import type { FamilyInvitation } from "../../../core/records/family";
import type { SignedInPerson } from "../../../core/records/sign_in";
import { ask } from "../../../design/dialogs/ask";
import { openNewFamilyModal } from "../dialogs";

/** In place of an invitation: somebody has scanned the code of a class or of one of its students. */
const SCANNED = "class_code_signup";

/** Where an account is made or signed in to, and what connects the child meanwhile. */
interface WaysIn {
  create: string;
  password: string;
  google: string;
  params: object;
}

const SIGN_IN = { password: "/api/auth/login", google: "/api/auth/google_auth_login_v3" };

/** What the page shows. "unreachable" can be tried again, unlike an invitation that isn't valid. */
type State = "loading" | "unreachable" | "invalid" | "left" | "leftBefore" | "form";

/** A family member follows the link of an invitation: accepts it, with or without an account, or declines. */
export class InvitationController extends ScreenController {
  @observable accessor state: State = "loading";
  @observableRef accessor invitation: FamilyInvitation | null = null;
  /** Whose journals they have left. */
  @observable accessor studentName = "";
  @observable accessor initialForm: "signup" | "login" = "signup";
  #scanned?: ScannedChild;
  #needsApproval = false;

  override start(): void {
    void this.load();
  }

  load = async (): Promise<void> => {
    this.#show("loading");
    const { inviteToken = "", data } = this.route.params;
    try {
      if (inviteToken !== SCANNED) await this.#openInvitation(inviteToken);
      else if (data) await this.#openCode(data);
      else this.#show("invalid");
    } catch (error) {
      // What can't be read isn't valid; where declining failed, nobody may think that it is done.
      if (error instanceof BackendError && !this.invitation) this.#show("invalid");
      else if (!this.signal.aborted) {
        this.#show("unreachable");
        await tellError(error);
      }
    }
  };

  #show(state: State, form = this.initialForm): void {
    runInAction(() => {
      this.state = state;
      this.initialForm = form;
    });
  }

  /* Invitations */

  async #openInvitation(family_invite_id: string): Promise<void> {
    const { signal } = this;
    const invitation = await get<FamilyInvitation>(
      "/api/invite/family/get",
      { family_invite_id },
      { signal },
    );
    runInAction(() => {
      this.invitation = invitation;
      this.studentName = invitation.student.first_name;
    });
    const { decline, decline_all } = this.route.params;
    switch (invitation.status) {
      case FamilyInviteStatus.PENDING:
        if (decline) await this.#decline(family_invite_id, decline_all);
        else this.#show("form", invitation.is_completed_account ? "login" : "signup");
        break;
      case FamilyInviteStatus.EXISTING_ACCOUNT_LINKED:
      case FamilyInviteStatus.NEW_ACCOUNT_COMPLETED:
      case FamilyInviteStatus.DUPLICATE_ACCOUNT_LINKED:
        if (decline) await this.#leave(family_invite_id, decline_all);
        else await this.#comeBack(invitation);
        break;
      case FamilyInviteStatus.INVITE_DECLINED:
        this.#show(decline ? "leftBefore" : "invalid");
        break;
      default:
        this.#show("invalid");
    }
  }

  async #decline(family_invite_id: string, decline_all?: string): Promise<void> {
    const params = { family_invite_id, decline_all };
    const reply = await post<{ studentNames?: string }>("/api/invite/family/decline", params);
    this.studentName = reply.studentNames ?? this.studentName;
    this.#show("left");
  }

  /** Mails lie around for years. Who has a journal by one must not lose it by a slip there. */
  async #leave(family_invite_id: string, decline_all?: string): Promise<void> {
    const isSure = await ask({
      title: `Leave ${this.studentName}'s journal?`,
      message:
        "This invitation has been accepted. If you decline it now, you won't see the journal any more.",
      ok: "Leave",
      tone: "DANGER",
    });
    if (isSure) await this.#decline(family_invite_id, decline_all);
    else if (!this.signal.aborted) navService.goToAccountHome().replace();
  }

  /** The invitation has been accepted: its owner goes on to the journals, if need be with a sign-in. */
  async #comeBack({ family_member_id }: FamilyInvitation): Promise<void> {
    const { currentRole, personId } = accountStore;
    if (accountStore.isLoggedIn() && currentRole === "parent" && personId === family_member_id) {
      navService.goToAccountHome().replace();
      return;
    }
    if (accountStore.isLoggedIn()) await signOut({ reason: "family_invite: wrong user logged in" });
    this.#show("form", "login");
  }

  /* Scanned codes */

  async #openCode(qr_code: string): Promise<void> {
    const { signal } = this;
    const { student, ...found } = await readFamilyCode(qr_code, {}, { signal });
    if (!student) {
      openOwnAddress(found.class.invite_url);
      return;
    }
    this.#scanned = { class_id: found.class.class_id, child_id: student.person_id, qr_code };
    this.#show("form");
    const answer = await confirmChild(student.display_name);
    if (answer === "cancel") navService.goToPath("/login", false, { role: "parent" });
    if (answer === "confirm" && accountStore.isLoggedIn() && accountStore.currentRole === "parent") {
      this.#show("loading");
      if (await connectChild(this.#scanned)) navService.goToAccountHome().replace();
      else this.#show("form", "login");
    }
  }

  /* The form */

  /** There is an account for the invited address: nobody needs another one. */
  get hasAccount(): boolean {
    return this.invitation?.is_completed_account ?? false;
  }

  /** It lets in nobody else, though a mail may have been passed on to the other parent. */
  get isAccepted(): boolean {
    return this.invitation !== null && this.invitation.status !== FamilyInviteStatus.PENDING;
  }

  get #waysIn(): WaysIn {
    if (this.#scanned) return { create: "/api/person/parent/create", ...SIGN_IN, params: this.#scanned };
    const params = { family_invite_id: this.invitation?.family_invite_id };
    const login = "/api/invite/family/login";
    return {
      create: "/api/invite/family/accept",
      ...(this.hasAccount ? SIGN_IN : { password: login, google: login }),
      params,
    };
  }

  createAccount = (typed: object): Promise<SignedInPerson> => {
    const { create, params } = this.#waysIn;
    return this.#note(post(create, { ...typed, ...params }, { signal: this.signal }));
  };

  /** With a password, or with what Google says of them. */
  signIn = (typed: object): Promise<SignedInPerson> => {
    const { google, password, params } = this.#waysIn;
    const { signal } = this;
    const isAccount = google === SIGN_IN.google;
    const request = {
      ...typed,
      ...params,
      ...(isAccount && { role: "parent", is_family_invite_login: true }),
    };
    return this.#note(
      "id_token" in typed
        ? post(google, request, { signal })
        : loginService.loginUser(request as LoginRequest, { path: password, signal }),
    );
  };

  async #note(work: Promise<SignedInPerson>): Promise<SignedInPerson> {
    const reply = await work;
    this.#needsApproval = reply.need_approval ?? false;
    return reply;
  }

  /** The form has signed them in. */
  goOn = async ({ isNewAccount }: { isNewAccount: boolean }): Promise<void> => {
    if (this.#scanned) loggingService.info("family_invite_qr: new_qr_acct_linked", {});
    if (this.#needsApproval) await tellThatTeacherDecides();
    if (this.signal.aborted) return;
    navService.goToAccountHome().replace();
    if (isNewAccount) openNewFamilyModal();
  };
}
