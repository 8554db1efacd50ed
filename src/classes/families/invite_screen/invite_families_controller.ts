/*
 * Loads a class with its students and their family invitations, then sends, repeats, revokes or
 * removes these on demand. The start leads to open, which asks for link, invitations and class
 * together and builds a StudentFamily for each student who isn't a sample; #load then hands out
 * the invitations. What is typed lives in those objects: invite gathers it into one request,
 * clears what went out and reads the lists again. Changes to a single invitation go through
 * #change and are entered in the list without a new reading.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { bringOrTell, orTell, tellError } from "../../../console/alerts/or_tell";
import { askWhile } from "../../../console/navigation/leave_question";
import { navService } from "../../../console/navigation/nav_service";
import { ScreenController } from "../../../console/screen";
import type { ApiError } from "../../../core/api/api_error";
import { get, post } from "../../../core/api/request";
import type {
  FamilyInvite,
  FamilyInviteResults,
  FamilyInvitesOfClass,
  PaperInviteLanguage,
} from "../../../core/records/family";
import type { ClassInfo } from "../../../core/records/class_info";
import { Loaded } from "../../../core/store/loaded";
import { trackScreenEvent } from "../../../core/tracking/analytics";
import { openURLInNewWindow } from "../../../core/utils/open_url";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { withSpinner } from "../../../design/dialogs/ask";
import { addressOfSheet } from "../../printed_sheets";
import { openInvited, openPaperInvites, openShareLink, tellRefusals } from "./dialogs";
import { StudentFamily } from "./student_family";

const track = (event: string, properties?: Record<string, unknown>) =>
  trackScreenEvent(event, "familyInviteScreen", properties);

/** Invites the families of one class. */
export class InviteFamiliesController extends ScreenController {
  readonly #class = { class_id: this.route.params.classId ?? "" };
  @observableRef accessor classInfo: ClassInfo | null = null;
  @observable accessor hasNoAccess = false;
  @observable accessor isUnreachable = false;
  @observableRef accessor families: readonly StudentFamily[] = [];
  @observable accessor isLoading = true;
  readonly inviteLink = new Loaded(
    () => this.#get<{ invite_url: string }>("/api/invite/family/get_class_invite_link"),
    { whenNeeded: true },
  );
  readonly #sending = new OneAtATime();
  /**
   * Set by the first successful reading and never taken back. A later reading that fails then
   * leaves the old lists on the screen instead of the offer to try again.
   */
  #hasLists = false;
  /** Ids of the invitations that were sent again during this visit. */
  readonly #resent = observable.set<string>();
  /** A request about them runs. */
  readonly #busy = new Set<string | undefined>();

  override start(): void {
    // The addresses of a whole class may stand there.
    this.onLeave(askWhile(() => this.families.some(({ hasText }) => hasText)));
    void this.open();
  }

  open = async (): Promise<void> => {
    this.isUnreachable = false;
    // On a slow device each wait for the service shows: so all are asked at once.
    void this.inviteLink.ensure();
    // The promise gets an empty handler right away because open returns without awaiting it when
    // the class is refused or archived, and its failure would then count as an unhandled
    // rejection. The original promise still rejects, so #load gets to know of it.
    const invites = this.#askForInvites();
    // Where the class itself can't be seen, nobody waits for them.
    invites.catch(() => {});
    try {
      const classInfo = await this.#get<ClassInfo>("/api/class/info_v2");
      const students = classInfo.students.objects.filter(({ is_sample_student }) => !is_sample_student);
      // The new objects hold no inputs until take gives them one. Nothing typed is lost by this,
      // since open runs at the start and from the view that offers another try, where no inputs
      // stand.
      runInAction(() => {
        this.classInfo = classInfo;
        this.families = students.map((student) => new StudentFamily(student));
      });
      if (classInfo.archived) return;
    } catch (error) {
      // A refusal of the kind "cancel" shows the page without access and no message. Other
      // failures are told and can be tried again.
      const isRefused = (error as ApiError).suggestedAction === "cancel";
      runInAction(() => {
        this.hasNoAccess = isRefused;
        this.isUnreachable = !isRefused;
      });
      if (!isRefused) await tellError(error);
      return;
    }
    await this.#load(invites);
  };

  /** Refusals move nobody: the page itself says what is wrong. */
  #get<Reply>(path: string): Promise<Reply> {
    return get<Reply>(path, this.#class, { signal: this.signal, movesNobody: true });
  }

  #askForInvites(): Promise<FamilyInvitesOfClass> {
    return this.#get("/api/invite/family/get_invites_for_class");
  }

  /** What has been typed and did not go out stays, also where the lists can't be read again. */
  async #load(asked = this.#askForInvites()): Promise<void> {
    // This takes the rows off the screen while the lists are read. Typed text survives because it
    // is kept in the StudentFamily objects, not in the inputs.
    this.isLoading = true;
    const invites = await orTell(asked);
    await bringOrTell(this.inviteLink);
    runInAction(() => {
      if (invites) {
        for (const family of this.families) {
          // A student without an entry in the reply still needs this call with an empty list: take
          // is what gives the row its first input.
          family.take(invites.connected_family_members[family.student.person_id] ?? []);
        }
        this.#hasLists = true;
      }
      this.isLoading = this.isUnreachable = !this.#hasLists;
    });
  }

  /** Nothing goes out as long as one of the inputs holds a mistake. */
  @computed get canInvite(): boolean {
    const { families } = this;
    return (
      !this.#sending.isBusy &&
      !families.some(({ hasMistake }) => hasMistake) &&
      families.some(({ contacts }) => contacts.length > 0)
    );
  }

  invite = async (): Promise<void> => {
    if (!this.canInvite) return;
    track("clickInviteFamiliesDone");
    const wanted = this.families.map(({ student, contacts }) => [student.person_id, contacts] as const);
    const invites_json = JSON.stringify(Object.fromEntries(wanted));
    const results = await this.#sending.run(() => {
      const params = { ...this.#class, invites_json };
      const work = post<FamilyInviteResults>("/api/invite/family/create", params);
      return orTell(withSpinner("Inviting Families...", work));
    });
    if (this.signal.aborted) return;
    // Comes before the dialogs and the new reading, so that only refused contacts are still in the
    // inputs. Without results nothing is cleared and what was typed can be sent again.
    if (results) for (const family of this.families) family.clearSent(results[family.student.person_id]);
    if (results && !(await tellRefusals(results))) {
      // Counts contacts per student: two for one student and one for another give 3, even if an
      // address occurs with both.
      const count = wanted.flatMap(([, contacts]) => contacts).length;
      if ((await openInvited({ count }).result) === "leave") {
        this.leave();
        return;
      }
    }
    // Also reached when the request failed. The signal is asked again because the screen may have
    // been left while a dialog stood open.
    if (!this.signal.aborted) await this.#load();
  };

  wasResent({ family_invite_id = "" }: FamilyInvite): boolean {
    return this.#resent.has(family_invite_id);
  }

  async resend(family: StudentFamily, invite: FamilyInvite): Promise<void> {
    const { family_member_id, family_invite_id = "" } = invite;
    const sent = await this.#change<FamilyInvite>(invite, "/api/invite/family/resend", {
      family_member_id,
      family_invite_id,
    });
    if (!sent) return;
    this.#resent.add(family_invite_id);
    family.replace(invite, sent);
  }

  async revoke(family: StudentFamily, invite: FamilyInvite): Promise<void> {
    const { family_invite_id } = invite;
    // Without a second argument replace drops the entry.
    if (await this.#change(invite, "/api/invite/family/revoke", { family_invite_id })) family.replace(invite);
  }

  async removeMember(family: StudentFamily, invite: FamilyInvite): Promise<void> {
    const reply = await this.#change(invite, "/api/class/remove_parent", {
      ...this.#class,
      parent_id: invite.family_member_id,
      student_id: family.student.person_id,
    });
    if (reply) family.replace(invite);
  }

  /** After a refusal the lists show how things are. */
  async #change<Reply extends object>(
    invite: FamilyInvite,
    path: string,
    params: object,
  ): Promise<Reply | undefined> {
    // A second press for the same entry is ignored while its request runs, without a message or a
    // new reading; other entries can be changed meanwhile. The member's id steps in where an entry
    // has no invitation id.
    const id = invite.family_invite_id ?? invite.family_member_id;
    if (this.#busy.has(id)) return undefined;
    this.#busy.add(id);
    const reply = await orTell(post<Reply>(path, params));
    this.#busy.delete(id);
    if (!reply && !this.signal.aborted) await this.#load();
    return reply;
  }

  addField(family: StudentFamily): void {
    track("clickAddFamilyMember");
    family.addField(true);
  }

  shareLink = (): void => {
    track("clickShareInviteLink");
    // The value is there: OtherWays draws the link that leads here only once it has an invite_url.
    openShareLink({ link: this.inviteLink.value!.invite_url });
  };

  printInvites = (): void => {
    track("clickPrintInvites");
    openPaperInvites({ print: this.#print });
  };

  readonly #print = (language: PaperInviteLanguage): void => {
    track("confirmShareInviteLink", { language });
    // The language is joined with "&", so the address of the sheet must already carry a query.
    openURLInNewWindow(`${addressOfSheet("familyInvites", this.#class.class_id)}&language=${language}`);
  };

  leave = (): void => {
    navService.goToAccountHome();
  };
}
