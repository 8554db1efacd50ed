import { randomBytes } from "node:crypto";
import { APPROVAL_STATUS, FolderSelectionMode, ItemType } from "../../../src/core/records/enums";
import { TEACHER_PRIVATE_TAG_ID, type ItemRecord } from "../../../src/core/records/item";
import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import { answeredActivity } from "../../access/activities";
import { permissionsFor, posterIn, viewerOfItem, type ItemRow, type Viewer } from "../../access/posts";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { allow, type Session } from "../../rights";
import { isStudentOf, mayHoldMessages } from "../../school/rights";
import type { Service } from "../../service";
import { copyItem, copyRows } from "../copy_item";
import { takeFiles } from "../item_files";
import { changeItem, itemRow, noLongerPossible, taggedPeople, type PageRow } from "../items";
import { presentItem } from "../presenters";
import { MOST_SKILLS, rateItem, usableSkills } from "../skills";
import { tagWithFolders, tagWithPeople } from "../tags";
import { canvasContent, legacyContent, type Content, type Upload } from "./content";
import { canKeepBoth, noteEditing, readEditing, refuseLateEdit, type Editing } from "./editing";
import { isCanvasUpload, postId, readManifest } from "./manifest";
import { textsIn, numberOf, textOf } from "../../http/json_values";
import { withUpload, type Entries } from "./read_upload";
import { savePages } from "./save_pages";

/** What the request is about. */
interface Target {
  itemId: string;
  classId?: string;
  isNewUpload: boolean;
  /** Of a stored post. */
  editing?: Editing;
}

/** Who sends the post, and what was stored of it before. */
interface Posting {
  poster: Viewer;
  before?: ItemRow;
  /** A copy that gets its place in the journal only now. */
  isCopy: boolean;
  isNew: boolean;
  /** The reply to an earlier try got lost, and a teacher has approved what arrived. */
  isSettled?: boolean;
}

/** Takes the zip of a new, edited or copied post. */
export function addItem(
  request: ApiRequest<Session>,
  /** The activity that it answers, where that isn't the one of the upload. */
  answeredId?: string,
): Promise<ItemRecord> {
  return withUpload(request.service, request.context.req.raw, (entries) =>
    takePost(request, entries, answeredId),
  );
}

/**
 * The files are on the disk before a single transaction makes the post of them, so a kill at any moment leaves the old post
 * or the new one, never half of it.
 */
async function takePost(
  request: ApiRequest<Session>,
  entries: Entries,
  answeredId: string | undefined,
): Promise<ItemRecord> {
  const { service, db, session, parameters } = request;
  const manifest = await readManifest(entries);
  const itemId = postId(manifest.item_id);
  const isNewUpload = parameters.optionalText("type") !== "update_item";
  const classId = textOf(manifest.class_id, 200) ?? undefined;
  const editing = isNewUpload ? undefined : readEditing(parameters);
  if (answeredId) manifest.in_response_to_prompt_id = answeredId;
  const promptId = textOf(manifest.in_response_to_prompt_id, 200);
  const authorizeNow = () => {
    const posting = authorize(db, session, { itemId, classId, isNewUpload, editing });
    if (editing && posting.before) refuseLateEdit(posting.before, editing);
    // An answer that was begun in time can be finished later.
    if (promptId && promptId !== posting.before?.in_response_to_prompt_id) {
      allow(answeredActivity(service, session, promptId).class_id === classId);
    }
    return posting;
  };

  const posting = authorizeNow();
  const { before, isCopy } = posting;
  // A post that has its place stays there, whatever class the upload names.
  const placeId = before && !isCopy ? before.class_id : (classId ?? before?.class_id);
  const upload = { service, session, entries, itemId, classId: placeId ?? undefined };
  let content: Content;
  if (isCanvasUpload(manifest)) {
    content = await canvasContent(upload, manifest);
  } else {
    // Posts with pages come from the editor, and all other kinds but notes are only edited.
    const kind = before?.primary_item_type ?? manifest.item_primary_type;
    if (kind === ItemType.COLLECTION || (!before && kind !== ItemType.TEXT)) {
      throw new ServiceError(400, "This kind of post can't be made here.", "Please use the drawing tools.");
    }
    content = await legacyContent(upload, manifest, before);
  }
  const savedId = editing?.keepsBoth ? postId(editing.id) : itemId;
  db.transaction(() => {
    // Somebody may have changed or deleted the post, or the first try may have arrived, while the files came in.
    let now = authorizeNow();
    if (now.before && savedId !== itemId) now = copyBeside(db, session, now.before, savedId);
    if (now.isSettled && isStored(db, now.before!, content)) return;
    save({ ...upload, itemId: savedId }, manifest, content, now);
    noteEditing(db, savedId, editing);
  });
  return presentItem(service, itemRow(db, savedId)!, viewerAfter(service, session, savedId, posting.poster));
}

function authorize(
  db: Database,
  session: Session,
  { itemId, classId, isNewUpload, editing }: Target,
): Posting {
  const before = itemRow(db, itemId);
  const isOwn = before !== undefined && before.author_id === (session.personId ?? null);
  const posterOf = (id: string) => {
    const poster = posterIn(db, session, id);
    allow(poster !== undefined);
    if (poster.classRow?.archive_date) {
      throw new ServiceError(409, "This class is archived", "Its journal takes no new posts.");
    }
    return poster;
  };
  if (!before) {
    if (!isNewUpload) throw new ServiceError(404, "This post no longer exists.", "Somebody has deleted it.");
    if (classId) return { poster: posterOf(classId), isCopy: false, isNew: true };
    // For a message.
    allow(mayHoldMessages(db, session));
    return { poster: viewerWithoutClass(session), isCopy: false, isNew: true };
  }
  const isApproved = before.approval_status === APPROVAL_STATUS.APPROVED;
  if (isNewUpload) {
    // The reply to the first try got lost, and the second may bring more.
    const isSame =
      isOwn && (session.kind === "person" || !before.class_id || session.classId === before.class_id);
    allow(isSame && (before.class_id ?? undefined) === classId);
    const poster = before.class_id ? posterOf(before.class_id) : viewerWithoutClass(session);
    // What was approved meanwhile has its people and folders, and only gets the rest of the work.
    const isSettled = isApproved && poster.relation === "student";
    return { poster, before, isCopy: false, isNew: !isSettled, isSettled };
  }
  const viewer = viewerOfItem(db, session, before);
  // Students may not change what they have handed in, but finish what they haven't heard of.
  const isRepeated = editing?.id !== undefined && editing.id === before.edit_id;
  const people = taggedPeople(db, itemId);
  if (!viewer) throw noLongerPossible();
  if (!isRepeated && !permissionsFor(viewer, before, people).can_edit_item) {
    if (!people.includes(session.personId ?? "")) throw noLongerPossible();
    // They may have handed it in on another device.
    if (!editing?.keepsBoth) throw canKeepBoth("This Post Can't Be Changed Any More");
  }
  const isCopy = !before.is_listed && !before.attachment_target_type;
  const placeId = isCopy ? (classId ?? before.class_id) : before.class_id;
  const poster = isCopy && placeId ? posterOf(placeId) : viewer;
  const isSettled = isRepeated && isApproved && poster.relation === "student";
  return { poster, before, isCopy, isNew: false, isSettled };
}

/**
 * The place for a change of a post that others have changed meanwhile: a copy, which has all that this change leaves as
 * it is. The page chooses its id, so a repeated upload gives one copy.
 */
function copyBeside(db: Database, session: Session, item: ItemRow, copyId: string): Posting {
  const target = { itemId: copyId, classId: item.class_id ?? undefined, isNewUpload: true };
  const posting = authorize(db, session, target);
  if (!posting.before) {
    copyItem(db, item, copyId, { author_id: session.personId ?? null });
    for (const table of ["item_person", "item_tag", "item_skill"]) copyRows(db, table, item.item_id, copyId);
  }
  return { poster: posting.poster, before: itemRow(db, copyId), isCopy: false, isNew: false };
}

/** An upload that says nothing new needs no second approval. */
function isStored(db: Database, before: ItemRow, { columns, pages }: Content): boolean {
  const told = ["text", "audio_duration", "questions", "question_responses"] as const;
  if (told.some((column) => column in columns && columns[column] !== before[column])) return false;
  if (!pages) return true;
  const { item_id: itemId } = before;
  const stored = db.all<PageRow>("SELECT * FROM item_page WHERE item_id = @itemId ORDER BY position", {
    itemId,
  });
  const parts = ["canvas", "caption", "audio_caption", "video"] as const;
  return (
    pages.order.join() === stored.map(({ item_page_id }) => item_page_id).join() &&
    pages.changed.every((page) => {
      const last = stored.find(({ item_page_id }) => item_page_id === page.item_page_id);
      return parts.every((part) => last?.[part] === page[part]);
    })
  );
}

function viewerWithoutClass(session: Session): Viewer {
  return {
    relation: "author",
    personId: session.personId,
    isKnown: true,
    settings: {} as Viewer["settings"],
  };
}

/** The sender gets the post back even where the class's settings hide it from them from now on. */
function viewerAfter(service: Service, session: Session, itemId: string, poster?: Viewer): Viewer {
  const item = itemRow(service.db, itemId)!;
  const viewer =
    viewerOfItem(service.db, session, item) ?? poster ?? posterIn(service.db, session, item.class_id ?? "");
  allow(viewer !== undefined);
  return viewer;
}

function save(upload: Upload, manifest: ItemUploadManifest, content: Content, posting: Posting): void {
  const { service, session, itemId, classId } = upload;
  const { poster, before, isCopy, isNew } = posting;
  const { db, now } = service;
  const isFirst = !before || isCopy;
  const target = manifest.is_attachment
    ? (textOf(manifest.attachment_target_type, 40) ?? "prompt")
    : textOf(manifest.attachment_target_type, 40);
  if (!before) {
    db.put("item", {
      item_id: itemId,
      class_id: classId,
      author_id: session.personId,
      create_date: now(),
      primary_item_type: manifest.item_primary_type ?? ItemType.COLLECTION,
      approval_status: APPROVAL_STATUS.DRAFT,
      attachment_target_type: target,
      is_listed: !target && classId !== undefined,
      share_token: randomBytes(16).toString("hex"),
    });
  } else if (isCopy) {
    changeItem(db, itemId, { is_listed: 1, class_id: classId ?? before.class_id, create_date: now() });
  }
  changeItem(db, itemId, {
    ...content.columns,
    ...(manifest.in_response_to_prompt_id && {
      in_response_to_prompt_id: textOf(manifest.in_response_to_prompt_id, 200),
    }),
    approval_status: statusAfter(poster, manifest.is_draft === true, isFirst ? undefined : before),
    version: (before?.version ?? 0) + 1,
  });
  if (content.files) takeFiles(service, itemId, itemId, content.files);
  if (content.pages) savePages(service, itemId, content.pages, posting);
  if (isFirst) fileAnswer(service, itemId);
  if (isFirst || isNew) tagNewItem(upload, manifest, poster);
}

/** An answer begins in the folders and with the skills of its activity. Whoever posts it may add others. */
function fileAnswer({ db, now }: Service, itemId: string): void {
  db.run(
    `INSERT OR IGNORE INTO item_tag (item_id, tag_id)
     SELECT item_id, tag_id FROM item JOIN activity_tag ON prompt_id = in_response_to_prompt_id
     WHERE item_id = @itemId`,
    { itemId },
  );
  db.run(
    `INSERT OR IGNORE INTO item_skill (item_id, skill_id, score_date)
     SELECT item_id, skill_id, @now FROM item JOIN activity_skill ON prompt_id = in_response_to_prompt_id
     WHERE item_id = @itemId LIMIT ${MOST_SKILLS}`,
    { itemId, now: now() },
  );
}

/** What others see was approved by a teacher, so a student's changes wait for one as their new posts do. */
function statusAfter(poster: Viewer, isDraft: boolean, before: ItemRow | undefined): number {
  if (isDraft) return APPROVAL_STATUS.DRAFT;
  if (poster.relation === "student" && !poster.settings.auto_approval) return APPROVAL_STATUS.TO_BE_REVIEWED;
  return before?.approval_status === APPROVAL_STATUS.TO_BE_REVIEWED
    ? APPROVAL_STATUS.TO_BE_REVIEWED
    : APPROVAL_STATUS.APPROVED;
}

function tagNewItem(
  { service, session, itemId }: Upload,
  manifest: ItemUploadManifest,
  poster: Viewer,
): void {
  const { db } = service;
  const { relation, personId, isKnown, settings, classRow } = poster;
  if (!classRow) return;
  const isManager = relation === "manager";
  const chosen = textsIn(manifest.tagged_person_id_list).filter((id) =>
    isStudentOf(db, id, classRow.class_id),
  );
  const maySpeakForOthers = isManager || !isKnown || settings.student_editing_people_enabled;
  const people =
    maySpeakForOthers && (chosen.length || isManager) ? chosen : [personId ?? ""].filter(Boolean);
  if (!people.length && !isManager) {
    throw new ServiceError(400, "Pick a Student", "You must select at least one student name.");
  }
  const former = taggedPeople(db, itemId).filter((id) => !people.includes(id));
  tagWithPeople(db, itemId, people, former);

  const mayChooseFolders =
    isManager || settings.folder_selection_mode === FolderSelectionMode.TEACHER_STUDENT;
  const folders = mayChooseFolders ? textsIn(manifest.tag_id_list) : [];
  tagWithFolders(db, itemId, isManager ? folders : folders.filter((id) => id !== TEACHER_PRIVATE_TAG_ID), []);

  const skills =
    isManager && Array.isArray(manifest.tagged_skills?.updates) ? manifest.tagged_skills.updates : [];
  const usable = usableSkills(db, session.personId, classRow);
  for (const { skill_id, score } of skills) {
    if (usable.has(skill_id))
      rateItem(service, settings, { item_id: itemId, skill_id, score: numberOf(score) ?? 0 });
  }
}
