/*
 * Answers what somebody may act as, from two sources that don't consult each other. Role names are
 * matched against the roles on offer, which depend on where the app runs; the predicates and id
 * lists look only at the relations in a person's records.
 */
import { isMobileWebviewApp } from "../environment/environment";
import type { PersonRelations, Role } from "../records/account";

/** Schools and districts are not administered from the phone app. */
function offeredRoles(): Role[] {
  return isMobileWebviewApp()
    ? ["teacher", "student", "parent"]
    : ["teacher", "student", "parent", "org_admin"];
}

/** The roles that the app offers to somebody with these role names of the service. */
export function getRoles(names: readonly string[]): Role[] {
  // Filtering the offered roles, not the names, fixes the order, drops unknown names and prevents
  // duplicates: "org_admin" together with "district_admin" gives one "org_admin".
  return offeredRoles().filter(
    (role) => names.includes(role) || (role === "org_admin" && names.includes("district_admin")),
  );
}

export function getOtherRoles(names: readonly string[], currentRole: Role): Role[] {
  return getRoles(names).filter((role) => role !== currentRole);
}

/**
 * A missing list and an empty one both count as nothing held.
 */
const holdsAny = (...lists: (string[] | undefined)[]) => lists.some((list) => list?.length);
const joined = (...lists: (string[] | undefined)[]) => lists.flatMap((list) => list ?? []);

const attends = (person: PersonRelations) => holdsAny(person.attends_ids, person.archived_attends_ids);
const hasChildren = (person: PersonRelations) => holdsAny(person.children_ids);

export function isTeacher(person: PersonRelations): boolean {
  return holdsAny(person.teaches_ids, person.archived_teaches_ids);
}

export function isOrgAdmin(person: PersonRelations): boolean {
  return holdsAny(person.org_admin_org_ids);
}

/**
 * False also for somebody without any relations: it takes a class attended, now or formerly, or a
 * child.
 */
export function isNonStaffUser(person: PersonRelations): boolean {
  return (attends(person) || hasChildren(person)) && !isTeacher(person) && !isOrgAdmin(person);
}

/**
 * Stricter than isNonStaffUser: somebody who attends a class and also has a child passes there but
 * not here.
 */
export function isStudentOnly(person: PersonRelations): boolean {
  return attends(person) && !hasChildren(person) && !isTeacher(person) && !isOrgAdmin(person);
}

export function isOrgMember(person: PersonRelations): boolean {
  return getOrgIds(person).length > 0;
}

/** A school comes as often as the person has a part in it. */
export function getOrgIds(person: PersonRelations): string[] {
  return joined(
    person.org_admin_org_ids,
    person.org_teaches_orgs_ids,
    person.student_active_org_ids,
    person.org_family_org_ids,
  );
}

/**
 * Archived classes are left out, so a former teacher can pass isTeacher and still get an empty
 * list here. A class held in two ways comes twice.
 */
export function getClassIds(person: PersonRelations): string[] {
  return joined(person.teaches_ids, person.attends_ids, person.access_to_classes_ids);
}

const ROLE_DISPLAY_NAMES: Partial<Record<string, string>> = {
  student: "Student",
  teacher: "Teacher",
  parent: "Family",
  org_admin: "Administrator",
  district_admin: "District Admin",
  admin: "SuperUser",
};

/**
 * Any role without an entry reads "Student", "support" for example.
 */
export function getRoleDisplayName(role: string): string {
  return ROLE_DISPLAY_NAMES[role] ?? "Student";
}
