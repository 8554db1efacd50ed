import { conversationsWith, IS_SHOWN, IS_WITHIN_REACH, takesPart } from "../access/conversations";
import { personRow, type PersonRow } from "../people/rows";
import { isFamilyOf, managesStudent } from "../people/rights";
import { isStaffPlace, type Place } from "./places";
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
      meetsInConversation(viewer, personId)
    );
  });
}

/** Everybody knows the staff of their school, and teachers their classes. Administrators know everybody. */
function isKnownAt(mine: Place, theirs: Place): boolean {
  const isSameClass = mine.class_id !== null && mine.class_id === theirs.class_id;
  const isSameSchool = mine.org_id !== null && mine.org_id === theirs.org_id;
  return (
    (isSameSchool && (mine.role === "ADMIN" || isStaffPlace(theirs))) ||
    (isSameClass && (mine.role === "TEACHER" || theirs.role === "TEACHER"))
  );
}

/** In an announcement only the owners see the others, and the others the owners. */
function meetsInConversation({ db, personId: mine, deviceClassId }: Viewer, theirs: string): boolean {
  if (!mine) return false;
  return db.has(
    `SELECT 1 FROM conversation
     WHERE conversation_id IN (${conversationsWith("@theirs")}) AND ${takesPart(db, mine)} AND ${IS_SHOWN}
       AND ${IS_WITHIN_REACH}
       AND (NOT is_closed_to_group OR EXISTS (SELECT 1 FROM conversation_person AS owner
         WHERE owner.conversation_id = conversation.conversation_id AND is_owner
           AND owner.person_id IN (@personId, @theirs)))`,
    { personId: mine, theirs, deviceClassId },
  );
}

/** The places of somebody that the viewer may know of. */
export function sharedPlaces(viewer: Viewer, personId: string): Place[] {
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

/** Students can't shut out those who are responsible for them, nor anybody themselves. */
export function mayBlock(viewer: Viewer, personId: string): boolean {
  const { personId: mine, places } = viewer;
  if (!mine || mine === personId || !places.length) return false;
  const isStudent = places.every(({ role }) => role === "STUDENT");
  return !isStudent || !viewer.placesOf(personId).some(isStaffPlace);
}
