import { dateTime } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { classSettings } from "../school/class_settings";
import { IS_OPEN_TO_FAMILIES } from "../school/family_access";
import { photoUrl } from "../school/icons";
import { classRow, type OrgRow, type PersonRow } from "../school/presenters";
import { themeOf } from "../school/themes";
import { conversationsWith, IS_ARCHIVED, IS_SHOWN } from "./members";
import { findPerson, mayBlock, mayLookUp, sharedPlaces } from "./people";
import { CLASS_ROLES, classIdsOf, orgIdsOf, type ClassRole, type Place } from "./places";
import { mayStartWith } from "./start_rights";
import type { Viewer } from "./viewer";

interface OfficeHours {
  timezone: string;
  start_time: string;
  end_time: string;
  active_days: number[];
}

function officeHoursOf({ settings }: PersonRow) {
  const { office_hours: hours } = JSON.parse(settings) as { office_hours?: OfficeHours | null };
  return (
    hours && {
      timezone: hours.timezone,
      startTime: hours.start_time,
      endTime: hours.end_time,
      activeDays: hours.active_days,
    }
  );
}

export function presentPerson(viewer: Viewer, row: PersonRow): object {
  return viewer.once(`present ${row.person_id}`, () => present(viewer, row));
}

function present(viewer: Viewer, row: PersonRow) {
  const { db, service } = viewer;
  const { person_id } = row;
  const isOneself = viewer.personId === person_id;
  // Whose parent or child somebody is, is told only to those who may look both of them up.
  const relatives = (sql: string) =>
    db
      .all<PersonRow>(sql, { person_id })
      .filter((person) => mayLookUp(viewer, person.person_id))
      .map((person) => presentPerson(viewer, person));
  const places = () => viewer.once(`shared ${person_id}`, () => sharedPlaces(viewer, person_id));
  const classes = (role: Place["role"]) =>
    classIdsOf(places(), role).map((classId) => presentClass(viewer, classId));
  const schools = (role: Place["role"]) =>
    orgIdsOf(places(), role).map((orgId) =>
      viewer.once(`school ${orgId}`, () => {
        const { org_id, name } = db.get<OrgRow>("SELECT * FROM org WHERE org_id = @orgId", { orgId })!;
        return { id: org_id, name };
      }),
    );
  return {
    __typename: "Person",
    id: person_id,
    displayName: row.display_name,
    profilePhotoUrl: photoUrl(service, row.photo),
    officeHours: () => officeHoursOf(row),
    canMessageUserForType: () => viewer.typesWith(person_id),
    canBlockUser: () => mayBlock(viewer, person_id),
    parents: () =>
      relatives(
        "SELECT person.* FROM family JOIN person ON person_id = parent_id WHERE child_id = @person_id AND approved = 1",
      ),
    children: () =>
      relatives(
        "SELECT person.* FROM family JOIN person ON person_id = child_id WHERE parent_id = @person_id AND approved = 1",
      ),
    attends: () => classes("STUDENT"),
    attendsIds: () => classIdsOf(places(), "STUDENT"),
    teaches: () => classes("TEACHER"),
    teachesIds: () => classIdsOf(places(), "TEACHER"),
    childrenAttendsIds: () => classIdsOf(places(), "FAMILY"),
    orgAdminOrgs: () => schools("ADMIN"),
    orgAdminOrgIds: () => orgIdsOf(places(), "ADMIN"),
    orgFamilyOrgs: () => schools("FAMILY"),
    orgFamilyOrgIds: () => orgIdsOf(places(), "FAMILY"),
    orgTeachesOrgs: () => schools("TEACHER"),
    orgTeachesOrgIds: () => orgIdsOf(places(), "TEACHER"),
    studentActiveOrgs: () => schools("STUDENT"),
    studentActiveOrgIds: () => orgIdsOf(places(), "STUDENT"),
    canInitiateConversations: () => isOneself && startableTypes(viewer).length > 0,
    canScheduleMessagesForType: () => (isOneself && viewer.isStaff ? startableTypes(viewer) : []),
    canBeMessagedByFamiliesOfTaughtClasses: () =>
      isOneself &&
      viewer.places.some(
        (place) =>
          place.role === "TEACHER" &&
          place.class_id !== null &&
          mayStartWith({ ...place, role: "FAMILY" }, place, viewer.settingsOf(place.org_id)),
      ),
    canInitiateConversationsWithFamiliesOfTaughtClasses: () =>
      isOneself &&
      viewer.places.some(
        (place) =>
          place.role === "TEACHER" &&
          place.class_id !== null &&
          mayStartWith(place, { ...place, role: "FAMILY" }, viewer.settingsOf(place.org_id)),
      ),
    hasArchivedConversations: () =>
      isOneself &&
      db.has(
        `SELECT 1 FROM conversation
         WHERE conversation_id IN (${conversationsWith()}) AND ${IS_SHOWN} AND ${IS_ARCHIVED} LIMIT 1`,
        { personId: person_id },
      ),
    firstAccessToMessaging: () => {
      const access = isOneself
        ? db.get<{ first_date: number }>(
            "SELECT first_date FROM messaging_access WHERE person_id = @person_id",
            { person_id },
          )
        : undefined;
      return access && dateTime(access.first_date);
    },
    blockUsersConnection: ({ page }: { page?: Page }) => {
      const { rows, pageInfo } = pageOf(
        page,
        (cursor, limit) =>
          db.all<{ blocked_person_id: string }>(
            `SELECT blocked_person_id FROM blocked_person
             WHERE person_id = @person_id AND @isOneself AND blocked_person_id > @cursor
             ORDER BY blocked_person_id LIMIT @limit`,
            { person_id, isOneself, cursor: cursor ?? "", limit },
          ),
        (blocked) => blocked.blocked_person_id,
      );
      return {
        pageInfo,
        edges: rows.map(({ blocked_person_id }) => ({
          __typename: "BlockUserEdge",
          personId: person_id,
          blockedPersonId: blocked_person_id,
          isBlocking: true,
        })),
      };
    },
  };
}

/** What the viewer could start with somebody at all. */
function startableTypes(viewer: Viewer) {
  return viewer.typesFor(
    viewer.places.flatMap((place) =>
      (["TEACHER", "ADMIN", "FAMILY", "STUDENT"] as const).map((role) => ({ ...place, role })),
    ),
  );
}

const MEMBERS: Record<ClassRole, string> = {
  TEACHER: `SELECT person_id AS id FROM class_member
    WHERE class_id = @classId AND role = 'teacher' AND leave_date IS NULL ORDER BY join_date`,
  STUDENT: `SELECT person_id AS id FROM class_member
    WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL ORDER BY join_date`,
  FAMILY: `SELECT DISTINCT parent_id AS id FROM class_member JOIN family ON child_id = person_id AND approved = 1
    JOIN class USING (class_id)
    WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL AND ${IS_OPEN_TO_FAMILIES}`,
};

/** A class with the ids of its people, unless their names are hidden from the viewer. */
export function presentClass(viewer: Viewer, classId: string, withMembers = true) {
  return viewer.once(`class ${classId} ${withMembers}`, () => {
    const { db, service } = viewer;
    const row = classRow(db, classId)!;
    const { icon, theme_id, grade_level } = classSettings(row.settings);
    const ids = (role: ClassRole) =>
      viewer.once(`${role} of ${classId}`, () =>
        db.all<{ id: string }>(MEMBERS[role], { classId }).map(({ id }) => id),
      );
    const shown = (role: ClassRole) => (withMembers ? ids(role) : []);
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
      familyIdsCount: () => ids("FAMILY").length,
      studentIdsCount: () => ids("STUDENT").length,
      teacherIdsCount: () => ids("TEACHER").length,
      teachers: () => shown("TEACHER").map((id) => presentPerson(viewer, findPerson(viewer, id)!)),
    };
  });
}

/** Whom of a class the viewer may start a conversation with. */
export function startableRoles(viewer: Viewer, class_id: string, org_id: string | null): ClassRole[] {
  return CLASS_ROLES.filter((role) => viewer.typesFor([{ role, class_id, org_id }]).includes("CONVERSATION"));
}
