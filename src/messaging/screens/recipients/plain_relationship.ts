/*
 * Finds one phrase and one role for how a person relates to a user. Classes they share are tried
 * first, then classes in a school they share; both searches run the same three helpers with a
 * different test for what is shared. Inside a search the order is teacher, family, student, and
 * the first match ends it. Names are sorted before one is picked, so the answer does not depend on
 * the order of the records.
 */
import { getClassIds, getOrgIds } from "../../../core/account/roles";
import type { AuthUser } from "../../../core/records/account";
import { t } from "../../../strings";
import type { KnownPerson } from "../../people/person";
import type { RelatedClass, RelationshipRole } from "../../people/relationships";

interface RelationshipMatch {
  relationshipString: string;
  personRole: RelationshipRole;
}

interface Options {
  /** Below whom somebody stands in a list. */
  selectedStudent?: { id: string; displayName: string };
  /** In fewer words. */
  simplified?: boolean;
}

/** How somebody relates to a user, in one phrase: through a class, else through a school. */
export function findRelationship(
  user: AuthUser,
  person: KnownPerson,
  options: Options = {},
): RelationshipMatch | undefined {
  // The school search runs only when the first one gives undefined.
  return findClassRelationship(user, person, options) ?? findOrgRelationship(user, person, options);
}

function findClassRelationship(
  user: AuthUser,
  person: KnownPerson,
  options: Options,
): RelationshipMatch | undefined {
  const orgIds = getOrgIds(user);
  // Schools the person administers and the user belongs to. A missing list gives none.
  const administers = person.orgAdminOrgIds?.filter((id) => orgIds.includes(id)) ?? [];
  const [orgName] = (person.orgAdminOrgs ?? [])
    .flatMap(({ id, name }) => (name && administers.includes(id) ? name : []))
    .sort();
  // Administering a shared school outranks any shared class. If none of those schools has a name,
  // the search goes on to classes.
  if (orgName !== undefined) {
    const relationshipString = options.simplified
      ? t("common:adminTitleSimplified", { orgName })
      : t("common:adminTitle", { orgName });
    return { relationshipString, personRole: "org_admin" };
  }
  const classIds = getClassIds(user);
  const isShared = ({ id }: RelatedClass) => classIds.includes(id);
  // A helper returns undefined when nothing matches, which is what lets the next one have its
  // turn.
  return (
    asTeacher(person, isShared, options) ??
    asFamily(person, isShared, options) ??
    asStudent(person, isShared, options)
  );
}

function findOrgRelationship(
  user: AuthUser,
  person: KnownPerson,
  { simplified }: Options,
): RelationshipMatch | undefined {
  const orgIds = getOrgIds(user);
  // Makes a test for one role: the school of the class must be on the person's list for that role
  // and on the user's own. Without a list, or for a class without a school, nothing is shared.
  const isShared =
    (ids: readonly string[] = []) =>
    ({ org }: RelatedClass) =>
      org != null && ids.includes(org) && orgIds.includes(org);
  // The selected student is left out here, so a teacher found through a school is described by
  // class alone.
  return (
    asTeacher(person, isShared(person.orgTeachesOrgIds), { simplified }) ??
    asFamily(person, isShared(person.orgFamilyOrgIds), { simplified }) ??
    asStudent(person, isShared(person.studentActiveOrgIds), { simplified })
  );
}

type IsShared = (one: RelatedClass) => boolean;

function asTeacher(
  { teaches = [] }: KnownPerson,
  isShared: IsShared,
  { selectedStudent, simplified }: Options,
): RelationshipMatch | undefined {
  const names = (classes: typeof teaches) =>
    classes.flatMap((one) => (one.className && isShared(one) ? one.className : [])).sort();
  // Without a selected student this is empty, and the choice below falls to all the classes
  // taught.
  const ofStudent = teaches.filter(
    ({ studentIds }) => selectedStudent && studentIds?.includes(selectedStudent.id),
  );
  // With shared classes "Art" and "Math" and a student who is in "Math", the answer is "Math";
  // with no student selected it is "Art", the first by name.
  const className = names(ofStudent)[0] ?? names(teaches)[0];
  if (!className) return undefined;
  const words = (): string => {
    if (selectedStudent) {
      const values = { className, studentName: selectedStudent.displayName };
      return simplified
        ? t("common:teacherOfStudentTitleSimplified", values)
        : t("common:teacherOfStudentTitle", values);
    }
    return simplified
      ? t("common:teacherInClassTitleSimplified", { className })
      : t("common:teacherInClassTitle", { className });
  };
  return { relationshipString: words(), personRole: "teacher" };
}

function asFamily(
  { children = [] }: KnownPerson,
  isShared: IsShared,
  { selectedStudent, simplified }: Options,
): RelationshipMatch | undefined {
  // One entry for each pair of child and shared class. Children or classes without a name drop
  // out, since the phrase needs both.
  const entries = children.flatMap(({ id, displayName, attends = [] }) =>
    attends.flatMap((one) =>
      displayName && one.className && isShared(one)
        ? { id, studentName: displayName, className: one.className }
        : [],
    ),
  );
  // 1 for the selected child, 0 for others, so b minus a puts that child first. If Ben is
  // selected, he comes before Ana; with nobody selected all are 0 and the names decide.
  const isSelected = ({ id }: { id: string }) => Number(id === selectedStudent?.id);
  const [first] = entries.sort(
    (a, b) =>
      isSelected(b) - isSelected(a) ||
      compare(a.studentName, b.studentName) ||
      compare(a.className, b.className),
  );
  if (!first) return undefined;
  const { studentName, className } = first;
  const relationshipString = simplified
    ? t("common:familyOfStudentTitleSimplified", { studentName, className })
    : t("common:familyOfStudentTitle", { studentName, className });
  return { relationshipString, personRole: "parent" };
}

function asStudent(
  { attends = [] }: KnownPerson,
  isShared: IsShared,
  { simplified }: Options,
): RelationshipMatch | undefined {
  // The filter runs before the sort, so the first name is that of a shared class; with none it is
  // undefined.
  const [className] = attends.flatMap((one) => (one.className && isShared(one) ? one.className : [])).sort();
  if (!className) return undefined;
  const relationshipString = simplified
    ? t("common:studentInClassTitleSimplified", { className })
    : t("common:studentInClassTitle", { className });
  return { relationshipString, personRole: "student" };
}

/**
 * Orders by code units, as sort does without a comparator, so capitals come before small letters
 * whatever the language.
 */
function compare(a: string, b: string): number {
  return a < b ? -1 : Number(a > b);
}
