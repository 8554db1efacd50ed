import { computed, observable, observableRef, runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { isOrgAdmin } from "../../core/account/roles";
import { flagStore } from "../../core/flags/flag_store";

import { ClassRecipientRole } from "../graphql/enums";
import { classDirectory } from "./class_directory";
import type { ClassRoleKey, DirectoryClass } from "./class_role_key";

/** In the order in which they are listed. */
export const CLASS_ROLES = [
  ClassRecipientRole.Teacher,
  ClassRecipientRole.Family,
  ClassRecipientRole.Student,
] as const;

export const ALL_CLASSES = "all_classes";
export const MY_CLASSES = "my_classes";

/** What is ticked in the class chooser. */
export class ClassChoice {
  /** Both in the order in which they were ticked. */
  @observableRef accessor roles: readonly ClassRecipientRole[] = [];
  @observableRef accessor classes: readonly DirectoryClass[] = [];
  /** A grade, all classes, or one's own. */
  @observable accessor filter = isAdmin() ? ALL_CLASSES : MY_CLASSES;
  @observable accessor addsCoteachers = false;

  constructor(readonly isAnnouncement: boolean) {}

  /** Filters and switches stay while the dialog is closed. */
  startAnew(): void {
    runInAction(() => {
      this.roles = [];
      this.classes = [];
    });
  }

  @computed get visible(): readonly DirectoryClass[] {
    const known = classDirectory.all.value ?? [];
    const all = this.isAnnouncement ? known.filter(mayAnnounceTo) : known;
    if (this.filter === ALL_CLASSES) return all;
    const ownIds = accountStore.authUser?.teaches?.objects.map(({ class_id }) => class_id) ?? [];
    return all.filter(({ id, gradeLevel }) =>
      this.filter === MY_CLASSES ? ownIds.includes(id) : gradeLevel === this.filter,
    );
  }

  /** The settings of a class say with whom in it one may start conversations. */
  get knowsRoles(): boolean {
    return flagStore.isOn("gc-apply-messaging-settings-to-class-group-conversations");
  }

  /** Announcements reach everybody. */
  get hasRoleRules(): boolean {
    return this.knowsRoles && !this.isAnnouncement;
  }

  /** Nobody has these roles in any class whom one may write to. */
  @computed get rolesOffEverywhere(): ClassRecipientRole[] {
    return this.#rolesWhere((allowed) => allowed === 0);
  }

  @computed get rolesOffSomewhere(): ClassRecipientRole[] {
    return this.#rolesWhere((allowed, all) => allowed > 0 && allowed < all);
  }

  #rolesWhere(isMeant: (allowed: number, all: number) => boolean): ClassRecipientRole[] {
    const all = classDirectory.all.value;
    if (!this.hasRoleRules || !all) return [];
    return CLASS_ROLES.filter((role) =>
      isMeant(all.filter((one) => mayStartWith(one, role)).length, all.length),
    );
  }

  @computed get chosenIds(): ReadonlySet<string> {
    return new Set(this.classes.map(({ id }) => id));
  }

  toggleRole(role: ClassRecipientRole): void {
    const others = this.roles.filter((one) => one !== role);
    this.roles = others.length < this.roles.length ? others : [...others, role];
  }

  toggleClass(chosen: DirectoryClass): void {
    const others = this.classes.filter(({ id }) => id !== chosen.id);
    this.classes = others.length < this.classes.length ? others : [...others, chosen];
  }

  @computed get isAllChosen(): boolean {
    return this.visible.length > 0 && this.visible.every(({ id }) => this.chosenIds.has(id));
  }

  /** Only the visible ones; what the filter hides stays as it is. */
  toggleAll(): void {
    const ids = new Set(this.visible.map(({ id }) => id));
    const hidden = this.classes.filter(({ id }) => !ids.has(id));
    const missing = this.visible.filter(({ id }) => !this.chosenIds.has(id));
    this.classes = this.isAllChosen ? hidden : [...this.classes, ...missing];
  }

  get count(): number {
    return this.roles.length * this.classes.length;
  }

  /** Who will write beside the signed-in person. */
  @computed get coteacherCount(): number {
    return new Set(this.classes.flatMap(({ teachers = [] }) => teachers.map(({ id }) => id))).size - 1;
  }

  /** What is chosen, and what of it the settings don't allow. */
  get outcome(): { keys: ClassRoleKey[]; blocked: ClassRoleKey[] } {
    const all = this.classes.flatMap((classFilter) =>
      this.roles.map((role): ClassRoleKey => ({ __typename: "ClassRoleKey", classFilter, role })),
    );
    const isAllowed = ({ classFilter, role }: ClassRoleKey) =>
      !this.hasRoleRules || mayStartWith(classFilter, role);
    return { keys: all.filter(isAllowed), blocked: all.filter((key) => !isAllowed(key)) };
  }
}

export function isAdmin(): boolean {
  return accountStore.authUser !== undefined && isOrgAdmin(accountStore.authUser);
}

/** Colleagues' classes take conversations, but only their own teachers and the school's admins announce to them. */
export function mayAnnounceTo({ id }: DirectoryClass): boolean {
  return isAdmin() || accountStore.canAccessToClass(id);
}

export function mayStartWith({ canInitiateConversation }: DirectoryClass, role: ClassRecipientRole): boolean {
  return canInitiateConversation?.includes(role) ?? false;
}
