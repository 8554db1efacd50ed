import { APPROVAL_STATUS, FolderSelectionMode } from "../../src/core/records/enums";
import type { ItemPermissions } from "../../src/core/records/item";
import type { ClassSettings } from "../../src/core/records/class_settings";
import type { Database, Values } from "../database/database";
import type { Tables } from "../database/tables";
import type { Session } from "../rights";
import { classSettings, settingsFor } from "../people/class_settings";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";
import { classRow, orgRow, type ClassRow } from "../people/rows";
import { isSharedDevice, isStudentOf, managesClass, mayHoldMessages, readsJournalIn } from "../people/rights";
import { schoolSettings } from "../people/school_settings";
import { hashToken } from "../secrets";
import { roleInActivityPost } from "./activities";
import { whyNotComment } from "./comments";
import { hasReceived, reachesOwnPost } from "./conversations";

/** Who may see posts, and what they may do with them. All queries and all changes of posts ask here. */

/**
 * What somebody is to the posts of a class:
 * manager:   its teachers and the administrators of its school
 * student:   its students
 * family:    connected with one of its students
 * colleague: teaches one of its students in another class of the school
 * visitor:   anybody, signed in or not, who has the link of a post
 * public:    anybody, signed in or not, who reads the blog of the class
 * author:    whoever makes a post that stands in no journal
 * editor:    teaches the class for whose activity such a post was made
 * reader:    sees the activity that shows it
 * recipient: part of a conversation in which it was sent
 */
export type Relation =
  | "manager"
  | "student"
  | "family"
  | "colleague"
  | "visitor"
  | "public"
  | "author"
  | "editor"
  | "reader"
  | "recipient";

export type ItemRow = Tables["item"];

/** What `is_on_blog` says. What a student wants there waits for a teacher. */
export const ON_BLOG = { no: 0, yes: 1, wished: 2 } as const;

const IS_APPROVED = `item.approval_status = ${APPROVAL_STATUS.APPROVED}`;
const IS_SHOWN = "item.is_listed = 1 AND item.is_private = 0";
const IS_FOR_ACTIVITY = "item.is_listed = 0 AND item.attachment_target_type = 'prompt'";
const IS_FOR_MESSAGE = "item.is_listed = 0 AND item.attachment_target_type != 'prompt'";
const IS_SENT = "EXISTS (SELECT 1 FROM message WHERE message.item_id = item.item_id)";
const IS_TAGGED = "SELECT 1 FROM item_person AS tagged WHERE tagged.item_id = item.item_id";

/** The condition that each query of posts carries. `viewerValues` fills it in. */
export const SEES: Record<Relation, string> = {
  manager: "item.is_listed = 1",

  // Their own as the class's settings allow, and what others have had approved.
  student: `${IS_SHOWN} AND (
    (@seesClassmates AND ${IS_APPROVED})
    OR (@seesOwn AND EXISTS (${IS_TAGGED} AND tagged.person_id = @viewerId)))`,

  // Beginning with the few people of a post: CROSS JOIN keeps SQLite from going through the whole class for each.
  family: `${IS_SHOWN} AND ${IS_APPROVED} AND EXISTS (
    SELECT 1 FROM item_person AS tagged
    CROSS JOIN family_class ON child_id = tagged.person_id AND parent_id = @viewerId
      AND family_class.class_id = item.class_id
    CROSS JOIN class ON class.class_id = item.class_id AND ${IS_OPEN_TO_FAMILIES}
    WHERE tagged.item_id = item.item_id)`,

  colleague: `${IS_SHOWN} AND ${IS_APPROVED} AND EXISTS (
    ${IS_TAGGED} AND tagged.person_id IN (
      SELECT student.person_id FROM class_teacher AS teacher
      JOIN class USING (class_id) JOIN class_student AS student USING (class_id)
      WHERE teacher.person_id = @viewerId
        AND class.archive_date IS NULL AND class.org_id = @orgId))`,

  // What was sent with a message goes with that: its link may have been kept.
  visitor: `(${IS_SHOWN} OR ${IS_FOR_MESSAGE} AND ${IS_SENT}) AND ${IS_APPROVED}`,

  // What is published while it waits for a teacher appears with the approval. What shows only children who have left the
  // class is away until they come back.
  public: `${IS_SHOWN} AND ${IS_APPROVED} AND item.is_on_blog = ${ON_BLOG.yes} AND (
    item.is_for_everyone = 1 OR NOT EXISTS (${IS_TAGGED})
    OR EXISTS (SELECT 1 FROM blog_person WHERE blog_person.item_id = item.item_id))`,

  author: "item.is_listed = 0 AND item.author_id = @viewerId",

  editor: IS_FOR_ACTIVITY,
  reader: IS_FOR_ACTIVITY,
  recipient: IS_FOR_MESSAGE,
};

export interface Viewer {
  relation: Relation;
  personId?: string;
  /** Nobody on a device that the whole class shares can prove who they are. */
  isKnown: boolean;
  classRow?: ClassRow;
  settings: ClassSettings;
  /** By which a visitor has come. */
  shareToken?: string;
  /** For whoever reads a post on the blog. Classes that are connected to it only read. */
  blogPermissions?: Pick<ItemPermissions, "can_comment" | "can_share">;
}

export function viewerValues({ relation, personId, isKnown, settings, classRow }: Viewer): Values {
  if (["manager", "visitor", "public", "editor", "reader", "recipient"].includes(relation)) return {};
  if (relation !== "student") return { viewerId: personId, orgId: classRow?.org_id };
  return {
    viewerId: personId,
    seesClassmates: settings.approved_items_visible_to_class,
    seesOwn: isKnown,
  };
}

/** Everything that somebody is to a class, the strongest first. Whoever is nothing to it gets an empty list. */
export function viewersOf(db: Database, session: Session | null, classId: string | null): Viewer[] {
  const row = classId ? classRow(db, classId) : undefined;
  const settings = settingsFor(db, session, row ?? { org_id: null, settings: "{}" });
  const personId = session?.personId;
  const isShared = isSharedDevice(db, session);
  const viewer = (relation: Relation): Viewer => ({
    relation,
    personId,
    isKnown: personId !== undefined && !isShared,
    classRow: row,
    settings,
  });
  if (!session || !row) return [];
  if (session.kind === "class") return session.classId === classId ? [viewer("student")] : [];
  const relations: [Relation, boolean][] = [
    ["manager", managesClass(db, personId, row.class_id)],
    ["student", isStudentOf(db, personId, row.class_id)],
    ["family", readsJournalIn(db, personId, row.class_id)],
    ["colleague", isColleagueOf(db, session.personId, row)],
  ];
  return relations.filter(([, holds]) => holds).map(([relation]) => viewer(relation));
}

/** Their school lets teachers see what their students made in its other classes, but nobody whom these have let into one. */
function isColleagueOf(db: Database, personId: string, { org_id }: ClassRow): boolean {
  const teachesThere = db.has(
    `SELECT class_id FROM class_teacher JOIN class USING (class_id) WHERE person_id = @personId AND org_id = @org_id
     EXCEPT SELECT class_id FROM invited_teacher WHERE person_id = @personId`,
    { personId, org_id },
  );
  return teachesThere && schoolSettings(orgRow(db, org_id)).teacher_historic_data_access;
}

/** As whom somebody sees a post; nothing if they don't. A link counts for those who have no right of their own. */
export function viewerOfItem(
  db: Database,
  session: Session | null,
  item: Pick<ItemRow, "item_id" | "class_id" | "share_token" | "is_listed" | "attachment_target_type">,
  shareToken?: string,
): Viewer | undefined {
  const viewers = viewersOf(db, session, item.class_id);
  const row = item.class_id ? classRow(db, item.class_id) : undefined;
  const other = {
    settings: classSettings(row?.settings ?? "{}"),
    classRow: row,
    personId: session?.personId,
  };
  const isForMessage =
    !item.is_listed && item.attachment_target_type && item.attachment_target_type !== "prompt";
  const hasMessages = mayHoldMessages(db, session);
  const deviceClassId = session?.kind === "class" ? session.classId : undefined;
  const isElsewhere =
    deviceClassId !== undefined && item.class_id !== null && item.class_id !== deviceClassId;
  const isWithinReach =
    !isForMessage ||
    (hasMessages && reachesOwnPost(db, item.item_id, { personId: session?.personId, deviceClassId }));
  if (session?.personId && !isElsewhere && isWithinReach)
    viewers.push({ ...other, relation: "author", isKnown: true });
  if (isForMessage && hasMessages && hasReceived(db, session!.personId!, item.item_id, deviceClassId))
    viewers.push({ ...other, relation: "recipient", isKnown: true });
  if (!item.is_listed && item.attachment_target_type === "prompt") {
    const relation = roleInActivityPost(db, session, item);
    if (relation) viewers.push({ ...other, relation, isKnown: false });
  }
  if (shareToken && opens(db, item, shareToken, other.settings))
    viewers.push({ ...other, relation: "visitor", isKnown: false, shareToken });
  if (shareToken === blogShareToken(item) && row && isOpenBlog(db, row, other.settings))
    viewers.push({ ...other, relation: "public", isKnown: false });
  return viewers.find((viewer) =>
    db.has(`SELECT 1 FROM item WHERE item_id = @itemId AND ${SEES[viewer.relation]}`, {
      itemId: item.item_id,
      ...viewerValues(viewer),
    }),
  );
}

type SharedItem = Pick<ItemRow, "item_id" | "class_id" | "share_token">;

/** By which others open the post if this viewer gives them its link. */
export function shareTokenOf({ relation, personId, shareToken }: Viewer, item: SharedItem): string {
  if (relation === "visitor") return shareToken!;
  if (relation === "public") return blogShareToken(item);
  return relation === "student" || relation === "family" ? ownShareToken(item, personId!) : item.share_token;
}

/** In links that readers of a blog share. They end when the post leaves the blog, which those of teachers don't. */
export function blogShareToken({ share_token }: Pick<ItemRow, "share_token">): string {
  return hashToken(`blog ${share_token}`);
}

/** In links that a student or somebody of their family shares. They end with them, and rest while families may not share. */
function ownShareToken({ share_token }: SharedItem, personId: string): string {
  return hashToken(`${personId} ${share_token}`);
}

function opens(db: Database, item: SharedItem, shareToken: string, settings: ClassSettings): boolean {
  if (shareToken === item.share_token) return true;
  if (!settings.parent_item_sharing_enabled) return false;
  const { item_id, class_id } = item;
  const people = db.column(
    `SELECT person_id FROM item_person JOIN class_student USING (person_id)
     WHERE item_id = @item_id AND class_id = @class_id
     UNION SELECT parent_id FROM item_person JOIN family_class ON child_id = person_id JOIN class USING (class_id)
     WHERE item_id = @item_id AND class_id = @class_id AND ${IS_OPEN_TO_FAMILIES}`,
    { item_id, class_id },
  );
  return people.some((personId) => ownShareToken(item, personId) === shareToken);
}

function isOpenBlog(db: Database, { class_id, archive_date }: ClassRow, settings: ClassSettings): boolean {
  const hasBlog = db.has("SELECT 1 FROM blog WHERE class_id = @class_id AND NOT password_enabled", {
    class_id,
  });
  return hasBlog && settings.blog_enabled && archive_date === null;
}

const NOTHING: ItemPermissions = {
  can_like: false,
  can_comment: false,
  is_private_note_button_visible: false,
  can_tag_skill: false,
  can_edit_folder: false,
  can_blog: false,
  can_delete: false,
  can_duplicate: false,
  can_edit_item: false,
  can_edit_people: false,
  can_edit_date: false,
  can_share: false,
  can_pin: false,
  can_unpin: false,
  can_send_back: false,
  can_translate_text: false,
};

type JudgedItem = Pick<
  ItemRow,
  "approval_status" | "is_listed" | "is_private" | "is_pinned" | "is_for_everyone" | "author_id"
>;

/** What a viewer may do with a post that they see. `people` are the students whom it belongs to. */
export function permissionsFor(viewer: Viewer, item: JudgedItem, people: string[]): ItemPermissions {
  const { relation, personId, settings, classRow } = viewer;
  const isApproved = item.approval_status === APPROVAL_STATUS.APPROVED;
  const can_comment = !whyNotComment(viewer);
  if (relation === "manager") {
    return {
      can_like: true,
      can_comment,
      is_private_note_button_visible: true,
      can_tag_skill: true,
      can_edit_folder: true,
      can_blog: settings.blog_enabled,
      can_delete: true,
      // The copy would be a new post there.
      can_duplicate: !classRow?.archive_date,
      can_edit_item: true,
      can_edit_people: true,
      can_edit_date: true,
      can_share: true,
      can_pin: isApproved && !item.is_pinned,
      can_unpin: Boolean(item.is_pinned),
      can_send_back: !isNobodysDraft(viewer, item, people),
      can_translate_text: true,
    };
  }
  if (relation === "public") return { ...NOTHING, ...viewer.blogPermissions };
  if (relation === "author" || relation === "editor")
    return { ...NOTHING, can_edit_item: true, can_delete: true };
  if (relation === "family" && !classRow?.archive_date) {
    return {
      ...NOTHING,
      can_like: settings.likes_enabled,
      can_comment,
      can_share: settings.parent_item_sharing_enabled,
      can_translate_text: true,
    };
  }
  if (relation === "student" && !classRow?.archive_date) {
    const isTheirs = personId !== undefined && people.includes(personId);
    const isDraft = item.approval_status === APPROVAL_STATUS.DRAFT;
    const mayEdit =
      isTheirs &&
      (isDraft ? viewer.isKnown && !isGivenToAll(item, people) : settings.student_editing_enabled);
    const isMadeByOthers = item.author_id !== null && item.author_id !== personId;
    return {
      ...NOTHING,
      can_like: settings.student_likes_enabled,
      can_comment,
      can_edit_item: mayEdit,
      // Nobody deletes what others made with them or for them.
      can_delete: mayEdit && viewer.isKnown && people.length === 1 && !isMadeByOthers,
      can_edit_people: isTheirs && settings.student_editing_people_enabled,
      can_edit_folder: mayEdit && settings.folder_selection_mode === FolderSelectionMode.TEACHER_STUDENT,
      can_blog: isTheirs && settings.blog_enabled && settings.can_student_blog,
      can_share: isTheirs && viewer.isKnown && isApproved && settings.save_to_camera_roll_enabled,
    };
  }
  return { ...NOTHING, can_translate_text: !["visitor", "student", "reader"].includes(relation) };
}

/** What a teacher has made for the whole class has no student who would go on with a draft: all could change it. */
function isGivenToAll({ is_for_everyone, author_id }: JudgedItem, people: string[]): boolean {
  return Boolean(is_for_everyone && author_id) && !people.includes(author_id!);
}

/** No student would go on with it: in an archived class they change nothing. */
function isNobodysDraft({ classRow }: Viewer, item: JudgedItem, people: string[]): boolean {
  return Boolean(classRow?.archive_date) || isGivenToAll(item, people);
}

/** A draft that its students can go on with: they find it, and it isn't the whole class's. */
export const IS_BEGUN = `item.approval_status = ${APPROVAL_STATUS.DRAFT} AND ${IS_SHOWN}
  AND (item.is_for_everyone = 0 OR item.author_id IS NULL
    OR EXISTS (${IS_TAGGED} AND tagged.person_id = item.author_id))`;

/**
 * A draft has no readers, so no student makes one of what others have, too, and no teacher of what no student would finish:
 * their change is an ordinary one.
 */
export function staysHandedIn(viewer: Viewer, item: JudgedItem, people: string[]): boolean {
  if (item.approval_status === APPROVAL_STATUS.DRAFT) return false;
  return viewer.relation === "student" ? people.length > 1 : isNobodysDraft(viewer, item, people);
}

/** Whether somebody makes posts in the journal of a class, and as what. */
export function posterIn(db: Database, session: Session, classId: string): Viewer | undefined {
  return viewersOf(db, session, classId).find(
    ({ relation }) => relation === "manager" || relation === "student",
  );
}
