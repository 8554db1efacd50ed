/*
 * Works out what a person is to the signed-in user and turns that into short texts for lists and
 * titles. The id lists of both sides are intersected into a map from role to classes or schools,
 * which is cached per person record. From that map getPersonRelationshipContext takes one role:
 * the one that fits the conversation if there is one, else the strongest that has entries. The
 * chosen entries are copied and sorted on the way out, so the cached map keeps its own order. The
 * text functions read only the finished context, and the title relies on its first entry being the
 * one to show.
 */
import { accountStore } from "../../core/account/account_store";
import { getOrgIds } from "../../core/account/roles";
import { flagStore } from "../../core/flags/flag_store";
import type { AuthUser } from "../../core/records/account";
import { t } from "../../strings";

/** What somebody is to the signed-in person, the strongest first. */
const ROLES = ["org_admin", "teacher", "parent", "student"] as const;
export type RelationshipRole = (typeof ROLES)[number];

interface RelatedChild {
  childName: string;
  childId: string;
}

/** The class or school through which people know each other, and the children if it is through them. */
interface RelatedData {
  className?: string;
  classId?: string;
  orgName?: string;
  orgId?: string;
  /**
   * Present only once a child was added, so it is never an empty list here. relationshipTitleText
   * takes its mere presence as the sign that children are named beside the title.
   */
  relatedChildren?: RelatedChild[];
}

/** Stored with drafts. */
export interface PersonRelationshipContext {
  role: RelationshipRole;
  /**
   * Sorted by inOrder. Texts with room for a single entry take the first, so the order decides
   * what is shown.
   */
  relatedDataList: RelatedData[];
}

export interface RelatedClass {
  id: string;
  className?: string | null;
  /** The school's id. */
  org?: string | null;
}

/** What the service tells of a person's place in schools and classes. */
export interface RelatedPerson {
  id: string;
  /**
   * Here and below, the id lists decide whether something is shared, while the records beside them
   * supply the names. A shared id whose record is absent or has no name yields no entry.
   */
  orgAdminOrgIds?: readonly string[];
  orgAdminOrgs?: readonly { id: string; name?: string | null }[];
  teachesIds?: readonly string[];
  teaches?: readonly RelatedClass[];
  childrenAttendsIds?: readonly string[];
  children?: readonly { id: string; displayName?: string | null; attends?: readonly RelatedClass[] }[];
  attendsIds?: readonly string[];
  attends?: readonly RelatedClass[];
  orgTeachesOrgIds?: readonly string[];
  orgFamilyOrgIds?: readonly string[];
  studentActiveOrgIds?: readonly string[];
}

/** What a conversation tells of how its people belong together. */
export interface RelatingConversation {
  /**
   * Used only when it holds exactly one id. With several, the edges of classesConnection decide.
   */
  commonClassIds?: readonly string[];
  ownerIds?: readonly string[];
  classesConnection?: { edges?: readonly { classId: string; roles?: readonly string[] }[] };
}

/** By role, then by the id of the class or school. */
type Relations = Map<RelationshipRole, Map<string, RelatedData>>;

/** Both records are replaced, never changed, so that what they say of each other holds as long as they do. */
const known = new WeakMap<RelatedPerson, { user: AuthUser; relations: Relations }>();

/** How somebody relates to the signed-in person: within a conversation by the classes that it goes to. */
export function getPersonRelationshipContext(
  person: RelatedPerson,
  /** `primaryPerson`: below whom a related person stands in a list. Of several children that one comes first. */
  {
    conversation,
    primaryPerson,
  }: { conversation?: RelatingConversation; primaryPerson?: { id: string } } = {},
): PersonRelationshipContext | undefined {
  const { authUser } = accountStore;
  if (!authUser) return undefined;
  const relations = relationsOf(person, authUser);
  // A conversation that settles nothing gives undefined and falls through to the general search,
  // so its presence alone never hides a relation.
  return (
    (conversation && inConversation(relations, person, conversation)) ??
    first(ROLES, (role) => {
      // A role can be in the map with no entries, because relate registers it even for an empty
      // list. Such a role is passed over: with an empty "teacher" and one class under "parent",
      // the answer is "parent".
      const related = [...(relations.get(role)?.values() ?? [])];
      return related.length ? { role, relatedDataList: inOrder(related, primaryPerson?.id) } : undefined;
    })
  );
}

function relationsOf(person: RelatedPerson, user: AuthUser): Relations {
  const found = known.get(person);
  // The user is compared by identity. Another user object, even with equal content, leads to a new
  // search whose result replaces the old one.
  if (found?.user === user) return found.relations;
  const relations = findRelations(person, user);
  known.set(person, { user, relations });
  return relations;
}

function findRelations(person: RelatedPerson, user: AuthUser): Relations {
  const relations: Relations = new Map();
  // Adds entries under a role, keyed by class id, or by school id where there is no class. An
  // entry with a key that is already there replaces the earlier one whole, without merging the
  // children; callers who want to keep those must carry them over themselves.
  const relate = (role: RelationshipRole, related: RelatedData[]) => {
    const all = relations.get(role) ?? new Map<string, RelatedData>();
    relations.set(role, all);
    for (const one of related) all.set((one.classId ?? one.orgId)!, one);
  };
  const { teaches = [], attends = [], children = [] } = person;
  const orgIds = getOrgIds(user);
  const adminIds = shared(person.orgAdminOrgIds, orgIds);
  if (adminIds.size) {
    // Only schools that both administer or belong to by id remain; those without a name are then
    // dropped, as the entry would have nothing to show.
    const orgs = (person.orgAdminOrgs ?? []).filter(({ id }) => adminIds.has(id));
    const named = orgs.flatMap(({ id, name }) => (name ? { orgName: name, orgId: id } : []));
    relate("org_admin", named);
  }

  type Find = (isShared: (one: RelatedClass) => boolean) => RelatedData[];
  const asTeacher: Find = (isShared) => toData(teaches, isShared);
  const asParent: Find = (isShared) => throughChildren(children, isShared);
  const asStudent: Find = (isShared) => toData(attends, isShared);
  // With no shared ids the role isn't registered at all. That matters further down, where the
  // search by school is made only for roles that are still absent.
  const relateInClass = (role: RelationshipRole, sharedIds: Set<string>, find: Find) => {
    if (sharedIds.size)
      relate(
        role,
        find(({ id }) => sharedIds.has(id)),
      );
  };
  const { teaches_ids: ownIds = [], attends_ids = [] } = user;
  // A teacher is related by teaching a class that the user teaches or attends.
  relateInClass("teacher", shared(person.teachesIds, [...ownIds, ...attends_ids]), asTeacher);
  // Must follow the line above: the entries found there are handed to throughOwnChildren, which
  // returns them with the children added. The other way round, the plain entry of a class would
  // replace the one that names the children.
  const childrensIds = shared(person.teachesIds, user.access_to_classes_ids);
  if (childrensIds.size) relate("teacher", throughOwnChildren(user, childrensIds, relations.get("teacher")));
  relateInClass("parent", shared(person.childrenAttendsIds, ownIds), asParent);
  relateInClass("student", shared(person.attendsIds, ownIds), asStudent);

  // People of the same school, where no class says more.
  const relateInSchool = (role: RelationshipRole, ids: readonly string[] | undefined, find: Find) => {
    // Classes are now matched by their school instead of their own id. If the user belongs to
    // school s1 and the person teaches class c5 of s1 with no class in common, c5 still becomes a
    // "teacher" entry.
    const sharedIds = shared(ids, orgIds);
    if (!relations.has(role) && sharedIds.size)
      relate(
        role,
        find(({ org }) => sharedIds.has(org ?? "")),
      );
  };
  relateInSchool("teacher", person.orgTeachesOrgIds, asTeacher);
  relateInSchool("parent", person.orgFamilyOrgIds, asParent);
  relateInSchool("student", person.studentActiveOrgIds, asStudent);
  return relations;
}

function shared(theirs: readonly string[] = [], mine: readonly string[] = []): Set<string> {
  // Keeps the order of the first list and drops duplicates: ["a", "b", "b"] against ["b", "c"]
  // gives just "b". If either list is missing, the set is empty.
  return new Set(theirs.filter((id) => mine.includes(id)));
}

/**
 * Classes without a name are left out, so each entry made here has both className and classId.
 * addChild depends on that id.
 */
function toData(classes: readonly RelatedClass[], isRelated: (one: RelatedClass) => boolean): RelatedData[] {
  return classes.flatMap((one) =>
    one.className && isRelated(one) ? { className: one.className, classId: one.id } : [],
  );
}

/** Their children who are in a related class. */
function throughChildren(
  children: NonNullable<RelatedPerson["children"]>,
  isRelated: (one: RelatedClass) => boolean,
): RelatedData[] {
  // Gathered by class, not by child: if Amara and Felix both attend c1, one entry for c1 comes out
  // with two children. Children without a display name are skipped.
  const related = new Map<string, RelatedData>();
  for (const { id, displayName, attends = [] } of children) {
    if (!displayName) continue;
    for (const one of toData(attends, isRelated))
      addChild(related, one, { childName: displayName, childId: id });
  }
  return [...related.values()];
}

/** The user's own children whom somebody teaches. */
function throughOwnChildren(
  { children, access_to_classes }: AuthUser,
  teachesIds: Set<string>,
  alreadyRelated?: Map<string, RelatedData>,
): RelatedData[] {
  // A copy, so the map that is already in the relations isn't changed while children are added.
  // Its entries that gain no child are returned as they were; without such a map this starts
  // empty.
  const related = new Map(alreadyRelated);
  for (const { person_id, display_name, attends_ids = [] } of children?.objects ?? []) {
    for (const { class_id, name } of access_to_classes?.objects ?? []) {
      // Each child is tried with each accessible class. The pair counts only if both have names,
      // the person teaches the class and this very child attends it, so a sibling's class isn't
      // ascribed to the wrong child.
      if (!display_name || !name || !teachesIds.has(class_id) || !attends_ids.includes(class_id)) continue;
      const one = { className: name, classId: class_id };
      addChild(related, one, { childName: display_name, childId: person_id });
    }
  }
  return [...related.values()];
}

function addChild(related: Map<string, RelatedData>, one: RelatedData, child: RelatedChild): void {
  // An entry already held for the class wins over the new one. Both it and its list of children
  // are rebuilt instead of pushed to, because the same object may still be held by the cached
  // relations.
  const entry = related.get(one.classId!) ?? one;
  related.set(one.classId!, { ...entry, relatedChildren: [...(entry.relatedChildren ?? []), child] });
}

const CLASS_ROLES: Record<string, RelationshipRole | undefined> = {
  TEACHER: "teacher",
  FAMILY: "parent",
  STUDENT: "student",
};

function inConversation(
  relations: Relations,
  { id }: RelatedPerson,
  { commonClassIds = [], ownerIds = [], classesConnection }: RelatingConversation,
): PersonRelationshipContext | undefined {
  // Fixes the class and returns a search by class role. The role that the conversation names isn't
  // enough: the relations must hold this class under that role too, else the next one is tried.
  // Names that CLASS_ROLES doesn't list find nothing.
  const inClass = (classId: string) => (classRole: string) => {
    const role = CLASS_ROLES[classRole];
    const related = role && relations.get(role)?.get(classId);
    return related && { role, relatedDataList: inOrder([related]) };
  };
  const [commonClassId] = commonClassIds;
  // With the flag on and a single common class, the roles are tried in a fixed order. Otherwise,
  // or if none fits, the edges are tried in the order given, so there the first match counts and
  // not the strongest.
  return (
    (commonClassId && commonClassIds.length === 1 && showsMultipleChildren()
      ? first(["TEACHER", "FAMILY", "STUDENT"], inClass(commonClassId))
      : undefined) ??
    first(classesConnection?.edges ?? [], ({ classId, roles }) =>
      // Owners write to a class without being among those whom it goes to.
      roles ? first(ownerIds.includes(id) ? [...roles, "TEACHER"] : roles, inClass(classId)) : undefined,
    )
  );
}

/**
 * Returns what `find` made of an item, not the item itself. It stops at the first truthy result,
 * so later items are not looked at.
 */
function first<Item, Result>(
  items: readonly Item[],
  find: (item: Item) => Result | undefined,
): Result | undefined {
  for (const item of items) {
    const found = find(item);
    if (found) return found;
  }
  return undefined;
}

function inOrder(entries: readonly RelatedData[], primaryId?: string): RelatedData[] {
  // Looks at the first child only, which is enough because the children are put in order before
  // the entries are. Without a primary id, an entry without children would match here, undefined
  // being equal to undefined; hence the check of primaryId in the sort.
  const isPrimary = (entry: RelatedData) => entry.relatedChildren?.[0]?.childId === primaryId;
  // The mapping makes a new array, which the sort may then change in place. For primary Felix, an
  // entry with Amara and Felix becomes Felix, Amara and moves ahead of an entry with Amara alone.
  // Ties fall to the first child's name, then the class, then the school.
  return entries
    .map((entry) =>
      entry.relatedChildren
        ? { ...entry, relatedChildren: childrenInOrder(entry.relatedChildren, primaryId) }
        : entry,
    )
    .sort(
      (a, b) =>
        (primaryId ? Number(isPrimary(b)) - Number(isPrimary(a)) : 0) ||
        compare(a.relatedChildren?.[0]?.childName, b.relatedChildren?.[0]?.childName) ||
        compare(a.className, b.className) ||
        compare(a.orgName, b.orgName),
    );
}

function childrenInOrder(children: readonly RelatedChild[], primaryId?: string): RelatedChild[] {
  // Sorts into a new array. Without a primary id both sides of the subtraction are 0, and the
  // names alone decide.
  return children.toSorted(
    (a, b) =>
      Number(b.childId === primaryId) - Number(a.childId === primaryId) ||
      a.childName.localeCompare(b.childName),
  );
}

/** What is missing comes last. */
function compare(a: string | undefined, b: string | undefined): number {
  if (a === b) return 0;
  // compare(undefined, "Room 1") gives 1, so entries without children follow those that have some.
  if (a === undefined || b === undefined) return a === undefined ? 1 : -1;
  return a < b ? -1 : 1;
}

function showsMultipleChildren(): boolean {
  return flagStore.isOn("gc-relationship-context-show-multiple-children");
}

/** "(Family of Amara, Felix)" */
export function relatedStudentsText(
  { role, relatedDataList }: PersonRelationshipContext,
  showsAll = showsMultipleChildren(),
): string | undefined {
  if (role !== "teacher" && role !== "parent") return undefined;
  // Without showsAll, only the first child of the first entry is left. Given Amara and Felix in
  // one class and Noah in another, that is Amara; with showsAll it is all three.
  const children = (showsAll ? relatedDataList : relatedDataList.slice(0, 1)).flatMap(
    ({ relatedChildren = [] }) => (showsAll ? relatedChildren : relatedChildren.slice(0, 1)),
  );
  // One child may come up under several classes; the set keeps the name from being repeated or
  // counted twice.
  const names = [...new Set(children.map(({ childName }) => childName))];
  if (!names.length) return undefined;
  // One or two names are written out, as in "Amara, Felix". From three on, only their number is
  // given.
  if (names.length > 2) {
    const values = { studentCount: names.length };
    return role === "teacher"
      ? t("common:numStudentsTeacher", values)
      : t("common:numStudentsFamily", values);
  }
  const values = { studentName: names.join(", ") };
  return role === "teacher" ? t("common:studentsTeacher", values) : t("common:studentsFamily", values);
}

/** "Teacher - Room 12"; where the children are named beside it, the class alone. */
export function relationshipTitleText({
  role,
  relatedDataList: [related],
}: PersonRelationshipContext): string | undefined {
  if (!related) return undefined;
  const { className, orgName, relatedChildren } = related;
  switch (role) {
    case "org_admin":
      return orgName ? t("common:adminTitleSimplified", { orgName }) : t("common:administratorTitle");
    case "student":
      return className ? t("common:studentInClassTitleSimplified", { className }) : t("common:studentTitle");
    case "teacher":
      if (!className) return t("common:teacherTitle");
      return relatedChildren ? className : t("common:teacherInClassTitleSimplified", { className });
    case "parent":
      if (!className) return t("common:familyTitle");
      return relatedChildren ? className : t("common:familyInClassTitleSimplified", { className });
  }
}
