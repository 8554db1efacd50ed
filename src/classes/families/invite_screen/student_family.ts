import { action, computed, observable, observableRef } from "mobx";
import { FamilyInviteStatus, InviteFamilyCreateError } from "../../../core/records/enums";
import {
  MOST_FAMILY_MEMBERS,
  type FamilyInvite,
  type FamilyInviteResults,
} from "../../../core/records/family";
import type { StudentRecord } from "../../../core/records/class_info";
import { ContactField } from "./contact_field";

/** Those who have access or may still get it. What was declined or not delivered leaves its place to others. */
const COUNTED: FamilyInvite["status"][] = [
  FamilyInviteStatus.PENDING,
  InviteFamilyCreateError.ALREADY_CONNECTED,
  FamilyInviteStatus.NEW_ACCOUNT_COMPLETED,
  FamilyInviteStatus.EXISTING_ACCOUNT_LINKED,
  FamilyInviteStatus.DUPLICATE_ACCOUNT_LINKED,
];

/** One student of the invitation screen: who is invited already, and the inputs for more. */
export class StudentFamily {
  @observableRef accessor invites: readonly FamilyInvite[] = [];
  @observable accessor fields: ContactField[] = [];

  constructor(readonly student: StudentRecord) {}

  get canAddAnother(): boolean {
    return this.#countMembers() + this.fields.length < MOST_FAMILY_MEMBERS;
  }

  @computed get hasText(): boolean {
    return this.fields.some(({ text }) => text.trim() !== "");
  }

  /** Whether something here keeps all invitations from going out. */
  @computed get hasMistake(): boolean {
    return this.fields.some(({ status }) => status === "invalid" || status === "listed");
  }

  /** An address that was typed twice gets one invitation. */
  @computed get contacts(): string[] {
    const typed = this.fields.filter(({ status }) => status === "valid").map(({ text }) => text);
    return [...new Map(typed.map((text) => [text.toLowerCase(), text])).values()];
  }

  @action addField(isWanted = false): void {
    const isListed = (contact: string) =>
      this.invites.some(({ name_or_contact_info }) => name_or_contact_info === contact);
    this.fields.push(new ContactField(isListed, isWanted));
  }

  /** Also an address that stood in a second input, in other letters. */
  @action clearSent(results: FamilyInviteResults[string] = {}): void {
    const sent = new Set(
      Object.entries(results).flatMap(([contact, result]) =>
        "error" in result ? [] : contact.toLowerCase(),
      ),
    );
    this.fields = this.fields.filter(({ text }) => !sent.has(text.toLowerCase()));
    if (!this.fields.length) this.addField();
  }

  /** What has been typed and did not go out stays; else one empty input stands ready. */
  @action take(invites: readonly FamilyInvite[]): void {
    this.invites = invites.filter(({ status }) => status !== FamilyInviteStatus.REVOKED);
    this.fields = this.fields.filter(({ text, status }) => text && status !== "listed");
    if (!this.fields.length && this.#countMembers() < MOST_FAMILY_MEMBERS) this.addField();
  }

  @action replace(invite: FamilyInvite, by?: FamilyInvite): void {
    this.invites = this.invites.flatMap((other) => (isSame(other, invite) ? (by ?? []) : other));
  }

  #countMembers(): number {
    return this.invites.filter(({ status }) => COUNTED.includes(status)).length;
  }
}

/** By their ids: the list may have changed since somebody pressed a button in it. */
function isSame(one: FamilyInvite, other: FamilyInvite): boolean {
  return one.family_invite_id === other.family_invite_id && one.family_member_id === other.family_member_id;
}
