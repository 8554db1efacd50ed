import { ItemType } from "../../../src/core/records/enums";
import type { ItemRecord } from "../../../src/core/records/item";
import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import { posterIn, viewerOfItem, type Viewer } from "../../access/posts";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { idsIn, recordsIn, textOf } from "../../http/json_values";
import { allow, type Session } from "../../rights";
import type { Service } from "../../service";
import { copyItem, copyRows } from "../copy_item";
import { itemRow } from "../items";
import { presentItem } from "../presenters";
import { canvasContent, legacyContent, type Content } from "./content";
import { noteEditing, readEditing, refuseLateEdit } from "./editing";
import { judgeUpload, type Posting } from "./judge_upload";
import { refuseLateAnswer } from "./late_answers";
import { isCanvasUpload, postId, readManifest } from "./manifest";
import { refuseForNobody, takeAlong } from "./moved_students";
import { withUpload, type Entries } from "./read_upload";
import { savePost } from "./save_post";
import { saysNothingNew } from "./says_nothing_new";
import { idOnSharedDevice } from "./shared_devices";

/** Takes the zip of a new, edited or copied post. */
export function addItem(
  request: ApiRequest<Session>,
  /** The activity that it answers, where that isn't the one of the upload. */
  answeredId?: string,
): Promise<ItemRecord> {
  return withUpload(request, (entries) => takePost(request, entries, answeredId));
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
  if (answeredId) manifest.in_response_to_prompt_id = answeredId;
  const isNew = parameters.optionalText("type") !== "update_item";
  const editing = isNew ? undefined : readEditing(parameters);
  const namedId = postId(manifest.item_id);
  const editId = parameters.optionalText("edit_id")?.slice(0, 100);
  const itemId = isNew ? idOnSharedDevice(db, session, { itemId: namedId, editId }, manifest) : namedId;
  takeAlong(request, manifest, itemId);
  const classId = textOf(manifest.class_id, 200) ?? undefined;
  const promptId = textOf(manifest.in_response_to_prompt_id, 200);
  const judgeNow = () => {
    const posting = judgeUpload(db, session, { itemId, classId, editing });
    if (editing) refuseLateEdit(posting.before!, editing);
    const { kind, poster, before } = posting;
    // A post that has its place stays there, whatever class the upload names. So does a copy, with its folders.
    const hasPlace = before && (before.class_id !== null || kind !== "copy");
    const placeId = (hasPlace ? before.class_id : classId) ?? undefined;
    // An answer that was begun in time can be finished later.
    if (promptId && promptId !== before?.in_response_to_prompt_id) {
      refuseLateAnswer(request, { promptId, classId: placeId, poster });
    }
    if (placeId && kind !== "edit" && poster.relation === "manager") {
      refuseForNobody(request, manifest, { itemId, classId: placeId });
    }
    return { posting, placeId };
  };

  const {
    posting: { kind, poster, before },
    placeId,
  } = judgeNow();
  const upload = { service, session, entries, itemId, classId: placeId };
  let content: Content;
  if (isCanvasUpload(manifest)) {
    content = await canvasContent(upload, manifest);
  } else {
    // Posts with pages come from the editor, and all other kinds but notes are only edited.
    const type = before?.primary_item_type ?? manifest.item_primary_type;
    if (type === ItemType.COLLECTION || (!before && type !== ItemType.TEXT)) {
      throw refused("This kind of post can't be made here.", "Please use the drawing tools.");
    }
    content = await legacyContent(upload, manifest, before);
  }
  const savedId = editing?.keepsBoth && kind === "edit" ? postId(editing.id) : itemId;
  db.transaction(() => {
    // Somebody may have changed or deleted the post, or the first try may have arrived, while the files came in.
    let { posting } = judgeNow();
    if (savedId !== itemId) posting = copyBeside(db, session, posting, savedId);
    if (!posting.isSettled || !saysNothingNew(db, posting, manifest, content)) {
      savePost({ upload: { ...upload, itemId: savedId }, manifest, content, posting });
      noteEditing(db, savedId, editId);
    }
    noteArrival(db, savedId, manifest, parameters.optionalText("upload_id"));
  });
  return presentItem(service, itemRow(db, savedId)!, viewerAfter(service, session, savedId, poster));
}

/**
 * The place for a change of a post that others have changed meanwhile: a copy, which has all that this change leaves as
 * it is. The page chooses its id, so a repeated upload gives one copy.
 */
function copyBeside(db: Database, session: Session, { before }: Posting, copyId: string): Posting {
  const item = before!;
  const { kind, poster } = judgeUpload(db, session, { itemId: copyId, classId: item.class_id ?? undefined });
  if (kind === "new") {
    const place = {
      ...item,
      author_id: session.personId ?? null,
      is_on_blog: 0,
      is_pinned: 0,
      pin_date: null,
    };
    copyItem(db, item, copyId, place);
    for (const table of ["item_person", "item_tag", "item_skill"] as const)
      copyRows(db, table, item.item_id, copyId);
  }
  return { kind: "edit", poster, before: itemRow(db, copyId) };
}

function noteArrival(
  db: Database,
  item_id: string,
  { tag_id_list, tagged_skills }: ItemUploadManifest,
  upload_id?: string,
): void {
  if (!upload_id) return;
  const skills = recordsIn(tagged_skills?.updates).flatMap(({ skill_id }) => textOf(skill_id, 200) ?? []);
  const chosen = JSON.stringify([...idsIn(tag_id_list), ...skills]);
  db.put("item_upload", { upload_id: upload_id.slice(0, 100), item_id, chosen });
}

/** Pages that ended before they heard of it ask whether just that upload has arrived. */
export function hasArrived({ db, parameters }: ApiRequest<Session>): { has_arrived: boolean } {
  const uploadId = parameters.text("upload_id");
  return {
    has_arrived: db.has("SELECT 1 FROM item_upload WHERE upload_id = @uploadId", { uploadId }),
  };
}

/** The sender gets the post back even where the class's settings hide it from them from now on. */
function viewerAfter(service: Service, session: Session, itemId: string, poster: Viewer): Viewer {
  const item = itemRow(service.db, itemId)!;
  const viewer =
    viewerOfItem(service.db, session, item) ?? poster ?? posterIn(service.db, session, item.class_id ?? "");
  allow(viewer !== undefined);
  return viewer;
}
