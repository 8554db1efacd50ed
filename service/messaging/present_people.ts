/*
 * Presents people and classes to GraphQL as the viewer may see them. presentPerson and
 * presentClass build their results through viewer.once under a key, and members that need a query
 * wait as methods until asked. A person's classes and schools come from one list of places shared
 * with the viewer, a class's members from MEMBERS, filtered by knownIn. The two lead into each
 * other, from a person to classes and from a class to its teachers, so they have to stay lazy.
 */
import { NO_PAGES, type Page } from "../graphql/pages";
import { classSettings } from "../people/class_settings";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";
import { photoUrl } from "../people/icons";
import { personSettings } from "../people/person_settings";
import { classRow, orgRow, type ClassRow, type PersonRow } from "../people/rows";
import { themeOf } from "../people/themes";
import {
  blockedPeople,
  firstAccess,
  hasArchivedConversations,
  mayStartInTaughtClass,
  startableTypes,
} from "./oneself";
import { findPerson, mayBlock, mayLookUp, sharedPlaces } from "./people";
import { CLASS_ROLES, classIdsOf, isStaffPlace, orgIdsOf, type ClassRole, type Place } from "./places";
import type { Viewer } from "./viewer";

export function presentPerson(viewer: Viewer, row: PersonRow): object {
  return viewer.once(`present ${row.person_id}`, () => new PresentedPerson(viewer, row));
}

/** A class, as lists hold hundreds of people and ask little of each. */
class PresentedPerson {
  readonly __typename = "Person";
  readonly id: string;
  readonly displayName: string;

  constructor(
    private readonly viewer: Viewer,
    private readonly row: PersonRow,
  ) {
    this.id = row.person_id;
    this.displayName = row.display_name;
  }

  profilePhotoUrl() {
    return photoUrl(this.viewer.service, this.row.photo);
  }

  officeHours() {
    const { office_hours: hours } = personSettings(this.row);
    return (
      hours && {
        timezone: hours.timezone,
        startTime: hours.start_time,
        endTime: hours.end_time,
        activeDays: hours.active_days,
      }
    );
  }

  canMessageUserForType() {
    return this.viewer.typesWith(this.id);
  }

  canBlockUser() {
    return mayBlock(this.viewer, this.id);
  }

  parents() {
    return this.#relatives(
      "SELECT person.* FROM connected_family JOIN person ON person_id = parent_id WHERE child_id = @id",
    );
  }

  children() {
    return this.#relatives(
      "SELECT person.* FROM connected_family JOIN person ON person_id = child_id WHERE parent_id = @id",
    );
  }

  /** Whose parent or child somebody is, is told only to those who may look both of them up. */
  #relatives(sql: string): object[] {
    return this.viewer.db
      .all<PersonRow>(sql, { id: this.id })
      .filter((person) => mayLookUp(this.viewer, person.person_id))
      .map((person) => presentPerson(this.viewer, person));
  }

  attends() {
    return this.#classes("STUDENT");
  }

  attendsIds() {
    return classIdsOf(this.#places, "STUDENT");
  }

  teaches() {
    return this.#classes("TEACHER");
  }

  teachesIds() {
    return classIdsOf(this.#places, "TEACHER");
  }

  childrenAttendsIds() {
    return classIdsOf(this.#places, "FAMILY");
  }

  orgAdminOrgs() {
    return this.#schools("ADMIN");
  }

  orgAdminOrgIds() {
    return orgIdsOf(this.#places, "ADMIN");
  }

  orgFamilyOrgs() {
    return this.#schools("FAMILY");
  }

  orgFamilyOrgIds() {
    return orgIdsOf(this.#places, "FAMILY");
  }

  orgTeachesOrgs() {
    return this.#schools("TEACHER");
  }

  orgTeachesOrgIds() {
    return orgIdsOf(this.#places, "TEACHER");
  }

  studentActiveOrgs() {
    return this.#schools("STUDENT");
  }

  studentActiveOrgIds() {
    return orgIdsOf(this.#places, "STUDENT");
  }

  get #places(): Place[] {
    // The fields for classes and schools, ids and objects alike, are cut from this one list by
    // role, so it has a key of its own.
    return this.viewer.once(`shared ${this.id}`, () => sharedPlaces(this.viewer, this.id));
  }

  #classes(role: Place["role"]) {
    return classIdsOf(this.#places, role).map((classId) => presentClass(this.viewer, classId));
  }

  #schools(role: Place["role"]) {
    return orgIdsOf(this.#places, role).map((orgId) =>
      this.viewer.once(`school ${orgId}`, () => {
        const { db } = this.viewer;
        const { org_id, name } = orgRow(db, orgId)!;
        return { id: org_id, name };
      }),
    );
  }

  /**
   * Guards the fields below that tell of a person's own rights and settings. Asked about somebody
   * else, they answer false, undefined or an empty list instead of failing, so that a query over
   * many people still goes through.
   */
  get #isOneself(): boolean {
    return this.id === this.viewer.personId;
  }

  canInitiateConversations() {
    return this.#isOneself && startableTypes(this.viewer).includes("CONVERSATION");
  }

  canScheduleMessagesForType() {
    return this.#isOneself && this.viewer.isStaff ? startableTypes(this.viewer) : [];
  }

  canBeMessagedByFamiliesOfTaughtClasses() {
    // The role names the side that starts: families here, teachers in the next method.
    return this.#isOneself && mayStartInTaughtClass(this.viewer, "FAMILY");
  }

  canInitiateConversationsWithFamiliesOfTaughtClasses() {
    return this.#isOneself && mayStartInTaughtClass(this.viewer, "TEACHER");
  }

  hasArchivedConversations() {
    return this.#isOneself && hasArchivedConversations(this.viewer);
  }

  firstAccessToMessaging() {
    return this.#isOneself ? firstAccess(this.viewer) : undefined;
  }

  blockUsersConnection({ page }: { page?: Page }) {
    return this.#isOneself ? blockedPeople(this.viewer, page) : { pageInfo: NO_PAGES, edges: [] };
  }
}

/**
 * DISTINCT is needed for families, as a parent with two children in the class is joined twice and
 * would otherwise count as two in familyIdsCount.
 */
const MEMBERS: Record<ClassRole, string> = {
  TEACHER: `SELECT person_id AS id FROM class_teacher
    WHERE class_id = @classId ORDER BY join_date`,
  STUDENT: `SELECT person_id AS id FROM class_student
    WHERE class_id = @classId ORDER BY join_date`,
  FAMILY: `SELECT DISTINCT parent_id AS id FROM class_student JOIN connected_family ON child_id = person_id
    JOIN class USING (class_id)
    WHERE class_id = @classId AND ${IS_OPEN_TO_FAMILIES}`,
};

/** A class with the ids of those whom the viewer may know of. Conversations say themselves whether they show who reads them. */
export function presentClass(viewer: Viewer, classId: string, showsMembers?: boolean) {
  // showsMembers belongs in the key because it decides which ids come out. Without it, a class
  // first presented with its members could come back the same way where they are to be hidden.
  return viewer.once(`class ${classId} ${showsMembers}`, () => {
    const { db, service } = viewer;
    const row = classRow(db, classId)!;
    const { icon, theme_id, grade_level } = classSettings(row.settings);
    // The unfiltered ids don't depend on showsMembers, so their key leaves it out and the variants
    // of a class share them.
    const ids = (role: ClassRole) =>
      viewer.once(`${role} of ${classId}`, () => db.column(MEMBERS[role], { classId }));
    // Left undefined, the viewer's places decide. True shows everybody, and false nobody, not even
    // the viewer's own id.
    const isKnown = showsMembers === undefined ? knownIn(viewer, row) : () => showsMembers;
    const shown = (role: ClassRole) => ids(role).filter((id) => isKnown(role, id));
    return {
      id: classId,
      className: row.class_name,
      gradeLevel: grade_level,
      iconUrl: photoUrl(service, icon),
      themeColor: themeOf(theme_id).color,
      org: row.org_id,
      canInitiateConversation: () => startableRoles(viewer, classId, row.org_id),
      familyIds: () => shown("FAMILY"),
      studentIds: () => shown("STUDENT"),
      teacherIds: () => shown("TEACHER"),
      // The counts pass by isKnown: a parent who finds one student id may still read that the
      // class has eight students.
      familyIdsCount: () => ids("FAMILY").length,
      studentIdsCount: () => ids("STUDENT").length,
      teacherIdsCount: () => ids("TEACHER").length,
      teachers: () => shown("TEACHER").map((id) => presentPerson(viewer, findPerson(viewer, id)!)),
    };
  });
}

/** Its teachers and the staff of its school know everybody, students their classmates and teachers, families those and their own. */
function knownIn({ personId, places }: Viewer, { class_id, org_id }: ClassRow) {
  const own = places.filter((place) => place.class_id === class_id);
  // A place whose class_id is null belongs to the school as a whole. It counts here only towards
  // being staff, so a parent's place at the school alone doesn't open the ids of the teachers.
  const atSchool = places.filter((place) => place.class_id === null && place.org_id === org_id);
  const isStaff = [...own, ...atSchool].some(isStaffPlace);
  const isStudent = own.some(({ role }) => role === "STUDENT");
  const family = [personId, ...own.map(({ child_id }) => child_id)];
  // Take a class of eight students, two parents and two teachers. A parent of one student gets
  // both teachers, since own isn't empty, the one child through child_id, and their own id among
  // the families. A student there gets all eight students and both teachers, but no parent.
  return (role: ClassRole, id: string) =>
    isStaff ||
    (role === "TEACHER" && own.length > 0) ||
    (role === "STUDENT" && isStudent) ||
    family.includes(id);
}

/** Whom of a class the viewer may start a conversation with. */
function startableRoles(viewer: Viewer, class_id: string, org_id: string | null): ClassRole[] {
  // Each role is tried as if somebody held it in this class, and stays if a CONVERSATION is among
  // the types allowed with them.
  return CLASS_ROLES.filter((role) => viewer.typesFor([{ role, class_id, org_id }]).includes("CONVERSATION"));
}
