/*
 * Writes an accepted upload into the database, along a path that the kind of posting picks. A new
 * post gets its row first, which the later steps update or join to, then its content, then the
 * folders and skills of its activity, and last its people and the sender's own choices. A second
 * try skips the row and the activity's part, and an edit changes content alone. An error in any
 * step is thrown on, so the caller's transaction has to undo the steps before it.
 */
import { randomBytes } from "node:crypto";
import { APPROVAL_STATUS, FolderSelectionMode, ItemType } from "../../../src/core/records/enums";
import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import { ON_BLOG, type ItemRow, type Viewer } from "../../access/posts";
import type { Database } from "../../database/database";
import { refused } from "../../http/errors";
import { idsIn, recordsIn, textOf } from "../../http/json_values";
import { sharesDevice } from "../../people/rights";
import type { Service } from "../../service";
import { dropPdfWithPages } from "../attached_pdf";
import { takeFiles } from "../item_files";
import { changeItem, taggedPeople } from "../items";
import { MOST_SKILLS, rateItem, usableSkills } from "../skills";
import { tagWithFolders, tagWithPeople } from "../tags";
import { teachersFolder } from "../teachers_folders";
import type { Content, Upload } from "./content";
import { noLongerInClass, type Posting } from "./judge_upload";
import { presentStudents } from "./moved_students";
import { savePages } from "./save_pages";

/**
 * The row that upload.itemId names is the one written, and posting.before has to be that same row,
 * since version and status follow from it. For a change saved beside the post, the caller passes
 * the id and the row of the copy in both.
 */
interface Saving {
  upload: Upload;
  manifest: ItemUploadManifest;
  content: Content;
  posting: Posting;
}

/** To be called within a transaction. */
export function savePost(saving: Saving): void {
  SAVE[saving.posting.kind](saving);
}

/**
 * saveContent stores in_response_to_prompt_id, which fileAnswer joins on, so filing can't come
 * before it.
 */
const SAVE: Record<Posting["kind"], (saving: Saving) => void> = {
  new(saving) {
    makeItem(saving);
    saveContent(saving);
    fileAnswer(saving.upload);
    tagItem(saving);
  },
  again(saving) {
    saveContent(saving);
    tagItem(saving);
  },
  copy(saving) {
    const { service, itemId, classId } = saving.upload;
    // The row of a copy is there already, so it is listed and dated anew instead of made. Without
    // a class it gets null.
    changeItem(service.db, itemId, { is_listed: 1, class_id: classId ?? null, create_date: service.now() });
    saveContent(saving);
    fileAnswer(saving.upload);
    tagItem(saving);
  },
  edit: saveContent,
};

function makeItem({ upload: { service, session, itemId, classId }, manifest }: Saving): void {
  // An attachment that names no target counts as one of a prompt. With any target the post stays
  // unlisted, as it does without a class.
  const target = textOf(manifest.attachment_target_type, 40) ?? (manifest.is_attachment ? "prompt" : null);
  service.db.put("item", {
    item_id: itemId,
    class_id: classId,
    author_id: session.personId,
    create_date: service.now(),
    primary_item_type: manifest.item_primary_type ?? ItemType.COLLECTION,
    approval_status: APPROVAL_STATUS.DRAFT,
    attachment_target_type: target,
    is_listed: !target && classId !== undefined,
    share_token: randomBytes(16).toString("hex"),
  });
}

function saveContent({ upload: { service, itemId }, manifest, content, posting }: Saving): void {
  const { kind, poster, before } = posting;
  // A copy has a row before it too, but doesn't inherit that row's approval.
  const isStored = kind === "again" || kind === "edit";
  const isDraft = manifest.is_draft === true && !posting.staysHandedIn;
  changeItem(service.db, itemId, {
    ...content.columns,
    ...(manifest.in_response_to_prompt_id && {
      in_response_to_prompt_id: textOf(manifest.in_response_to_prompt_id, 200),
    }),
    approval_status: statusAfter(poster, isDraft, isStored ? before : undefined),
    // What strangers read of it, a teacher has looked at.
    ...(before?.is_on_blog && poster.relation === "student" && { is_on_blog: ON_BLOG.wished }),
    version: (before?.version ?? 0) + 1,
  });
  // Missing files or pages mean that the upload leaves them as they are. savePages throws if no
  // page would be left.
  if (content.files) takeFiles(service, itemId, itemId, content.files);
  if (content.pages) {
    savePages(service, itemId, content.pages, posting);
    dropPdfWithPages(service, itemId);
  }
}

/** What others see was approved by a teacher, so a student's changes wait for one as their new posts do. */
function statusAfter(poster: Viewer, isDraft: boolean, before: ItemRow | undefined): number {
  if (isDraft) return APPROVAL_STATUS.DRAFT;
  if (poster.relation === "student" && !poster.settings.auto_approval) return APPROVAL_STATUS.TO_BE_REVIEWED;
  // A post that waits for approval goes on waiting when a teacher edits it. A draft that a teacher
  // finishes is approved at once, as is a new post of theirs.
  return before?.approval_status === APPROVAL_STATUS.TO_BE_REVIEWED
    ? APPROVAL_STATUS.TO_BE_REVIEWED
    : APPROVAL_STATUS.APPROVED;
}

/** An answer begins in the folders and with the skills of its activity. Whoever posts it may add others. */
function fileAnswer({ service: { db, now }, itemId }: Pick<Upload, "itemId"> & { service: Service }): void {
  // Folders that the post has already are skipped. A post that answers nothing joins to no row and
  // gets none.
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

/** Whose it is, and where it belongs, as the sender may decide that. */
function tagItem({ upload: { service, session, itemId }, manifest, posting: { poster } }: Saving): void {
  const { db } = service;
  const { relation, personId, isKnown, settings, classRow } = poster;
  if (!classRow) return;
  const isManager = relation === "manager";
  const chosen = presentStudents(db, manifest, { itemId, classId: classRow.class_id });
  // Unless the settings let students name others, a student who picks a classmate still posts as
  // themselves. A manager who picks nobody posts for nobody. A sender without a personId who picks
  // nobody is left with an empty list and refused below.
  const maySpeakForOthers = isManager || !isKnown || settings.student_editing_people_enabled;
  const people =
    maySpeakForOthers && (chosen.length || isManager) ? chosen : [personId ?? ""].filter(Boolean);
  if (!people.length && !isManager) {
    // A device of one student knew who that is, until somebody has taken them out of the class.
    if (!sharesDevice(db, classRow.class_id)) throw noLongerInClass();
    throw refused("Pick a Student", "You must select at least one student name.");
  }
  // With A and B tagged before and B and C now, this is A alone.
  const former = taggedPeople(db, itemId).filter((id) => !people.includes(id));
  tagWithPeople(db, itemId, people, former);

  const mayChooseFolders =
    isManager || settings.folder_selection_mode === FolderSelectionMode.TEACHER_STUDENT;
  const mayFile = (id: string) => isManager || !teachersFolder(id);
  const folders = (mayChooseFolders ? idsIn(manifest.tag_id_list) : []).filter(mayFile);
  // Teachers' folders are left out here as well, so a student's second try doesn't count them
  // among the unwanted. The present upload is noted only after saving, so this holds earlier ones
  // alone.
  const unwanted = chosenBefore(db, itemId).filter(mayFile);
  tagWithFolders(db, itemId, folders, unwanted);

  const skills = isManager ? recordsIn(manifest.tagged_skills?.updates) : [];
  // Uploads note folders and skills in one list, so each id is tried as a skill here. This has to
  // come before the rating below, or skills chosen again would be lost.
  for (const skillId of unwanted) {
    db.remove("item_skill", { item_id: itemId, skill_id: skillId });
  }
  const usable = usableSkills(db, session.personId, classRow);
  for (const { skill_id, ...rating } of skills) {
    // The manifest is unchecked JSON. Skills that this person can't use in the class are passed
    // over without an error.
    if (typeof skill_id === "string" && usable.has(skill_id))
      rateItem(service, settings, { item_id: itemId, skill_id }, rating);
  }
}

/** What earlier tries have chosen, of whose arrival the page never heard. Others may have added more since. */
function chosenBefore(db: Database, itemId: string): string[] {
  // Lists of ["a","b"] and ["b"] from two uploads give a and b once each.
  return db.column("SELECT DISTINCT value FROM item_upload JOIN json_each(chosen) WHERE item_id = @itemId", {
    itemId,
  });
}
