import { randomUUID } from "node:crypto";
import { APPROVAL_STATUS, ItemType } from "../../src/core/records/enums";
import type { ItemRecord } from "../../src/core/records/item";
import { answeredActivity, isPartOfActivity } from "../access/activities";
import { conversationsHolding } from "../access/conversations";
import type { ItemRow } from "../access/posts";
import { featureFlags } from "../core/feature_flags";
import type { Database } from "../database/database";
import { withPicture } from "../files/pictures";
import { pathOf } from "../files/stored_files";
import type { ApiRequest } from "../http/api";
import { gone, overtaken, ServiceError } from "../http/errors";
import { allow, type PersonSession, type Session } from "../rights";
import { OLDEST_PINS, warnOfOldestPin } from "../people/pins";
import type { Service } from "../service";
import { copyItem, copyRows } from "./copy_item";
import { keepFilesAfter } from "./item_files";
import { changeItem, itemRow, managedItem, permittedItem, visibleItem, type SeenItem } from "./items";
import { presentForEditor } from "./present_for_editor";
import { presentItem, presentItems } from "./presenters";
import { isMaker } from "./upload/judge_upload";
import { postId } from "./upload/manifest";

/** One post, for everybody who sees it, signed in or with its link. */
export async function loadItem(request: ApiRequest): Promise<{ item: ItemRecord }> {
  const { service, parameters } = request;
  const seen = visibleItem(request);
  const { item, viewer } = seen;
  const isForEditor = parameters.flag("load_content");
  // Without its pages the editor would be empty. What somebody has kept of a change becomes a post of its own.
  if (isForEditor && !worksWithPages(seen)) throw gone("This post can't be changed any more.");
  const record = isForEditor
    ? await presentForEditor(service, item, viewer)
    : presentItem(service, item, viewer);
  if (parameters.flag("send_data")) record.rear_image_data = await previewData(service, item);
  return { item: record };
}

/** What lies on a page also tells what somebody has covered there: a name, or a face. */
function worksWithPages({ item, viewer, permissions }: SeenItem): boolean {
  const { relation, personId } = viewer;
  const isMaker = personId !== undefined && personId === item.author_id;
  // Readers of an activity draw on its template, or present it.
  return permissions.can_edit_item || permissions.can_duplicate || isMaker || relation === "reader";
}

/** Dots of a side. */
const LARGEST_PREVIEW = 2048;

/** Links and PDFs are edited around their preview picture, which the page takes as the Base64 of a PNG. */
async function previewData(
  service: Service,
  { primary_item_type, image }: ItemRow,
): Promise<string | undefined> {
  if (!image || !(primary_item_type === ItemType.LINK || primary_item_type === ItemType.PDF))
    return undefined;
  const picture = await withPicture(pathOf(service, image), (preview) =>
    preview
      .resize(LARGEST_PREVIEW, LARGEST_PREVIEW, { fit: "inside", withoutEnlargement: true })
      .png()
      .toBuffer(),
  );
  return picture.toString("base64");
}

export function deleteItem(request: ApiRequest<Session>): void {
  const { service, db } = request;
  const item = request.parameters.has("edit_id")
    ? givenUpItem(request)
    : permittedItem(request, "can_delete").item;
  if (!item) return;
  // A second tab may still show it as part of a draft.
  if (conversationsHolding(db, item.item_id).length) {
    throw overtaken("This post was sent with a message.", "Please remove the message instead.");
  }
  // Its editor may think that it was given up, where the reply to the last save got lost.
  if (isPartOfActivity(db, item.item_id)) {
    throw overtaken("This post is part of an activity.", "Please remove it there.");
  }
  const { item_id } = item;
  const remove = () => db.remove("item", { item_id });
  // Who changes a template makes another one, and deletes the former.
  if (item.attachment_target_type === "prompt") keepFilesAfter(service, item_id, remove);
  else remove();
}

/**
 * Who gives up a new post takes back what has arrived without an answer. Once somebody else has approved or changed it, it
 * isn't theirs alone any more.
 */
function givenUpItem({ db, parameters, session }: ApiRequest<Session>): ItemRow | undefined {
  const item = itemRow(db, postId(parameters.text("item_id")));
  const isUntouched = item?.edit_id === parameters.text("edit_id") && item.version === item.content_version;
  return isUntouched && isMaker(session, item) ? item : undefined;
}

/** A copy to be changed, and the start of an answer to an activity. Nobody else sees it until it is posted. */
export async function duplicateItem(request: ApiRequest<Session>): Promise<{ new_obj: ItemRecord }> {
  const { service, db, parameters, session } = request;
  const { personId } = session;
  if (!personId) {
    throw new ServiceError(612, "Please sign in again.", "Kivora doesn't know for whom this copy is.");
  }
  const promptId = parameters.optionalText("prompt_id");
  const { item } = promptId ? visibleItem(request) : permittedItem(request, "can_duplicate");
  // Answers begin with the page that the teacher made for them, never with another student's work.
  allow(!promptId || answeredActivity(service, session, promptId).template_item_id === item.item_id);
  const copyId = `item.${randomUUID()}`;
  const keepsPages = promptId && featureFlags(service, personId)["enable-can-delete-page-setting"];
  db.transaction(() => {
    copyItem(db, item, copyId, {
      class_id: item.class_id,
      author_id: personId,
      create_date: service.now(),
      approval_status: APPROVAL_STATUS.DRAFT,
      is_listed: 0,
      is_private: promptId ? 0 : item.is_private,
      in_response_to_prompt_id: promptId ?? null,
      // Teachers have left answers on older templates.
      ...(promptId && { question_responses: null }),
    });
    if (promptId) markTeachersDrawing(db, copyId);
    if (keepsPages) {
      db.run(
        `UPDATE item_page SET must_stay = coalesce(json_extract(canvas, '$.kivoraPageSettings.canDelete'), 0) IS NOT 1
         WHERE item_id = @copyId`,
        { copyId },
      );
    }
    if (!promptId) copyRows(db, "item_tag", item.item_id, copyId);
  });
  const { item: copy, viewer } = visibleItem(request, copyId);
  return { new_obj: await presentForEditor(service, copy, viewer) };
}

/** "Erase Drawing" leaves it in place. In stored pages quotation marks of people's own words are escaped. */
function markTeachersDrawing(db: Database, itemId: string): void {
  const ofDrawings = '"kivoraGroupType":"drawing"';
  db.run("UPDATE item_page SET canvas = replace(canvas, @ofDrawings, @marked) WHERE item_id = @itemId", {
    itemId,
    ofDrawings,
    marked: `${ofDrawings},"isOfWorksheet":true`,
  });
}

/** Only a few posts stand on top: past that, the oldest pin goes. */
export function pinItem(request: ApiRequest<PersonSession>) {
  const { service, db, parameters } = request;
  const { item, viewer } = managedItem(request);
  if (item.approval_status !== APPROVAL_STATUS.APPROVED) {
    throw overtaken("This post can't be pinned.", "Please approve it first.");
  }
  const surplus = db.all<ItemRow>(
    `SELECT * FROM item WHERE class_id = @classId AND is_listed = 1 AND is_pinned = 1 AND item_id != @itemId
     ${OLDEST_PINS}`,
    { classId: item.class_id, itemId: item.item_id },
  );
  warnOfOldestPin(parameters, surplus, "Post");
  db.transaction(() => {
    for (const { item_id } of surplus) changeItem(db, item_id, { is_pinned: 0, pin_date: null });
    changeItem(db, item.item_id, { is_pinned: 1, pin_date: service.now() });
  });
  const present = (rows: ItemRow[]) =>
    presentItems(
      service,
      rows.map(({ item_id }) => itemRow(db, item_id)!),
      () => viewer,
    );
  return { pinned_item: present([item])[0], unpinned_items: { objects: present(surplus) } };
}

export function unpinItem(request: ApiRequest<PersonSession>): { item: ItemRecord } {
  const { service, db } = request;
  const { item, viewer } = managedItem(request);
  changeItem(db, item.item_id, { is_pinned: 0, pin_date: null });
  return { item: presentItem(service, itemRow(db, item.item_id)!, viewer, {}) };
}
