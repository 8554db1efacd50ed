import { APPROVAL_STATUS } from "../../../src/core/records/enums";
import {
  permissionsFor,
  posterIn,
  staysHandedIn,
  viewerOfItem,
  type ItemRow,
  type Viewer,
} from "../../access/posts";
import type { Database } from "../../database/database";
import { gone, overtaken, ServiceError } from "../../http/errors";
import { allow, type Session } from "../../rights";
import { mayHoldMessages, sharesDevice } from "../../people/rights";
import { itemRow, taggedPeople } from "../items";
import { canKeepBoth, type Editing } from "./editing";

export const ARCHIVED = "This class is archived";

/** What the request is about. */
interface Target {
  itemId: string;
  classId?: string;
  /** Of a stored post; nothing for a new one. */
  editing?: Editing;
}

/**
 * What an upload does:
 * new:   makes a post
 * again: is a new post that has arrived before, and whose reply got lost; it may bring more
 * copy:  gives a copy, which the service has made ahead, its place in the journal
 * edit:  changes a post
 */
type UploadKind = "new" | "again" | "copy" | "edit";

export interface Posting {
  kind: UploadKind;
  poster: Viewer;
  /** What was stored of the post. */
  before?: ItemRow;
  /** A student sends what a teacher has approved: it waits for them again only with something new. */
  isSettled?: boolean;
  /** The reply to an earlier try got lost. */
  isRepeated?: boolean;
  /** No draft can be made of it. */
  staysHandedIn?: boolean;
}

/** What the upload of somebody is. Refuses what they may not do. */
export function judgeUpload(db: Database, session: Session, target: Target): Posting {
  const before = itemRow(db, target.itemId);
  if (target.editing) {
    if (!before) throw outOfReach(db, session, target.classId);
    return judgeChange(db, session, before, { ...target, editing: target.editing });
  }
  return before
    ? judgeRepetition(db, session, before, target)
    : { kind: "new", poster: posterOf(db, session, target.classId) };
}

export function isMaker(session: Session, { author_id, class_id }: ItemRow): boolean {
  const isOfClass = session.kind === "person" || !class_id || session.classId === class_id;
  return isOfClass && author_id === (session.personId ?? null);
}

/** The reply to the first try got lost, and the second may bring more. */
function judgeRepetition(db: Database, session: Session, before: ItemRow, { classId }: Target): Posting {
  allow(isMaker(session, before) && (before.class_id ?? undefined) === classId);
  const poster = posterOf(db, session, classId);
  // What a teacher has approved meanwhile has its people and folders, and only gets the rest of the work.
  const isSettled = isApproved(before) && poster.relation === "student" && !poster.settings.auto_approval;
  return { kind: isSettled ? "edit" : "again", poster, before, isSettled, isRepeated: true };
}

function judgeChange(
  db: Database,
  session: Session,
  before: ItemRow,
  { classId, editing }: Target & { editing: Editing },
): Posting {
  const viewer = viewerOfItem(db, session, before);
  const placeId = before.class_id ?? classId;
  if (!viewer) throw outOfReach(db, session, placeId);
  // Students may not change what they have handed in, but finish what they haven't heard of.
  const isRepeated = editing.id !== undefined && editing.id === before.edit_id;
  const people = taggedPeople(db, before.item_id);
  if (!isRepeated && !permissionsFor(viewer, before, people).can_edit_item) {
    if (!people.includes(session.personId ?? "") || viewer.classRow?.archive_date) {
      throw outOfReach(db, session, placeId);
    }
    // They may have handed it in on another device.
    if (!editing.keepsBoth) throw canKeepBoth("This Post Can't Be Changed Any More");
  }
  const isCopy = !before.is_listed && !before.attachment_target_type;
  const poster = isCopy && placeId ? posterOf(db, session, placeId) : viewer;
  return {
    kind: isCopy ? "copy" : "edit",
    poster,
    before,
    isSettled: !isCopy && isApproved(before) && poster.relation === "student",
    isRepeated,
    staysHandedIn: staysHandedIn(viewer, before, people),
  };
}

/**
 * Deleted, given to somebody else, or of a class that has ended: the page makes a post of its own of the change. Students who
 * have left, and have no other class for that, hear so at once.
 */
function outOfReach(db: Database, session: Session, classId?: string): ServiceError {
  if (isWithoutClass(db, session, classId)) return noLongerInClass();
  return gone("This post no longer exists.", "Somebody has deleted it or given it to others.");
}

function isWithoutClass(db: Database, session: Session, classId = ""): boolean {
  // A device of one student knew who that is, until somebody has taken them out of the class.
  if (session.kind === "class") return !session.personId && !sharesDevice(db, session.classId);
  return hasLeft(db, session, classId) && !presentClass(db, session.personId);
}

/** Where a student's work can go on that was for another class. */
export function presentClass(
  db: Database,
  personId: string,
): { class_id: string; class_name: string } | undefined {
  return db.get(
    `SELECT class_id, class_name FROM class_student JOIN class USING (class_id)
     WHERE person_id = @personId AND archive_date IS NULL ORDER BY join_date DESC`,
    { personId },
  );
}

const isApproved = ({ approval_status }: ItemRow) => approval_status === APPROVAL_STATUS.APPROVED;

/** Without a class a post is made for a message. */
function posterOf(db: Database, session: Session, classId?: string): Viewer {
  if (!classId) {
    allow(mayHoldMessages(db, session));
    const settings = {} as Viewer["settings"];
    return { relation: "author", personId: session.personId, isKnown: true, settings };
  }
  const poster = posterIn(db, session, classId);
  if (!poster && hasLeft(db, session, classId)) throw noLongerInClass();
  allow(poster !== undefined);
  if (poster.classRow?.archive_date) {
    throw overtaken(ARCHIVED, "Its journal takes no new posts.");
  }
  return poster;
}

/** A student who was taken out of the class while they worked for it. */
function hasLeft(db: Database, { personId = "" }: Session, classId: string): boolean {
  return db.has(
    `SELECT 1 FROM class_member
     WHERE class_id = @classId AND person_id = @personId AND role = 'student' AND leave_date IS NOT NULL`,
    { classId, personId },
  );
}

export function noLongerInClass(): ServiceError {
  return overtaken(
    "You Aren't in This Class Any More",
    "Your work stays on this device. Please ask your teacher to add you to the class again.",
  );
}
