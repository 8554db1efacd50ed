import { photoUrl } from "../school/icons";
import { isFamilyOf, managesStudent } from "../school/rights";
import { personRow, type OrgRow, type PersonRow } from "../school/presenters";
import { NO_PAGES, pageOf, type Page } from "../graphql/pages";
import { dateTime } from "../graphql/dates";
import { presentClass } from "./classes";
import { conversationsOf } from "./conversation_list";
import { IS_ARCHIVED, IS_SHOWN, isOwner, conversationsWith, type ConversationRow } from "./members";
import { classIdsOf, isStaffPlace, orgIdsOf, type Place } from "./places";
import { mayStartWith } from "./start_rights";
import type { Viewer } from "./viewer";

export function findPerson(viewer: Viewer, personId: string): PersonRow | undefined {
  return viewer.once(`person ${personId}`, () => personRow(viewer.db, personId));
}

/**
 * Whether somebody's name and picture may be known: to their family, those who teach or administer them, the staff of a
 * common school, and whoever may write to them or sees them in a conversation.
 */
export function mayLookUp(viewer: Viewer, personId: string): boolean {
  return viewer.once(`look up ${personId}`, () => {
    const { db, personId: mine } = viewer;
    const theirs = viewer.placesOf(personId);
    return (
      mine === personId ||
      isFamilyOf(db, mine, personId) ||
      isFamilyOf(db, personId, mine ?? "") ||
      // The devices of a class show its students and teachers, not the families of others.
      (viewer.deviceClassId !== undefined &&
        theirs.some(({ class_id, role }) => class_id === viewer.deviceClassId && role !== "FAMILY")) ||
      viewer.typesWith(personId).length > 0 ||
      viewer.places.some((place) => theirs.some((other) => isKnownAt(place, other))) ||
      managesStudent(db, mine, personId) ||
      sharesConversation(viewer, personId)
    );
  });
}

/** Staff know their school's staff; families and students know those who teach and lead it. */
function isKnownAt(mine: Place, theirs: Place): boolean {
  const isSameClass = mine.class_id !== null && mine.class_id === theirs.class_id;
  const isSameSchool = mine.org_id !== null && mine.org_id === theirs.org_id;
  return (
    (isSameSchool && (mine.role === "ADMIN" || (isStaffPlace(mine) && isStaffPlace(theirs)))) ||
    (isSameSchool && theirs.role === "ADMIN") ||
    (isSameClass && (mine.role === "TEACHER" || theirs.role === "TEACHER"))
  );
}

/** In an announcement only the owners see the others, and the others the owners. */
function sharesConversation({ db, personId: mine }: Viewer, personId: string): boolean {
  if (!mine) return false;
  return db
    .all<ConversationRow>(
      `SELECT * FROM conversation WHERE conversation_id IN (${conversationsWith()})
         AND conversation_id IN (${conversationsWith("@mine")}) AND ${IS_SHOWN}`,
      { personId, mine },
    )
    .some(
      ({ conversation_id, is_closed_to_group }) =>
        !is_closed_to_group || isOwner(db, mine, conversation_id) || isOwner(db, personId, conversation_id),
    );
}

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
    // Other people's conversations are none of one's business.
    conversationsConnection: () =>
      isOneself ? conversationsOf(viewer, {}) : { pageInfo: NO_PAGES, edges: [] },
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

/** The places of somebody that the viewer may know of. */
function sharedPlaces(viewer: Viewer, personId: string): Place[] {
  const theirs = viewer.placesOf(personId);
  if (viewer.personId === personId) return theirs;
  return theirs.filter((place) =>
    place.class_id === null
      ? viewer.places.some(({ org_id }) => org_id === place.org_id)
      : viewer.places.some(
          (mine) =>
            mine.class_id === place.class_id ||
            (isStaffPlace(mine) && mine.org_id && mine.org_id === place.org_id),
        ),
  );
}

/** What the viewer could start with somebody at all. */
function startableTypes(viewer: Viewer) {
  return viewer.typesFor(
    viewer.places.flatMap((place) =>
      (["TEACHER", "ADMIN", "FAMILY", "STUDENT"] as const).map((role) => ({ ...place, role })),
    ),
  );
}

/** Students can't shut out those who are responsible for them, nor anybody themselves. */
export function mayBlock(viewer: Viewer, personId: string): boolean {
  const { personId: mine, places } = viewer;
  if (!mine || mine === personId || !places.length) return false;
  const isStudent = places.every(({ role }) => role === "STUDENT");
  return !isStudent || !viewer.placesOf(personId).some(isStaffPlace);
}
