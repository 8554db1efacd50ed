import { ItemType } from "../../core/records/enums";
import type { ItemEditorData } from "../records/item_editor_data";
import { canvasPackage } from "./canvas_package";
import { notePackage, type EditActions } from "./note_package";
import { packZip } from "./post_package";
import { getUploadFields, type FinishedPost } from "./upload_fields";

const NO_SIZE = { width: 0, height: 0 };

/** The zip in which a post travels. */
export async function packPost(post: FinishedPost): Promise<Blob> {
  const { itemData, itemUploadType } = post;
  const fields = getUploadFields(post);
  if (itemData.canvasUpload) return packZip(await canvasPackage(itemData, fields));
  // Their pages come from the editor alone: without them the service would drop what it has.
  if (itemData.primary_item_type === ItemType.COLLECTION)
    throw new Error("The pages of the post are missing.");
  const actions = itemUploadType === "new" ? undefined : editActions(itemData);
  return packZip(notePackage(itemData, itemData.main_image_size ?? NO_SIZE, fields, actions));
}

/** The picture of a note is drawn anew whenever it is finished. */
function editActions({ primary_item_type, audio, audio_file_url }: ItemEditorData): EditActions {
  return {
    rear_image_action: primary_item_type === ItemType.TEXT ? "update" : "keep",
    audio_action: audio === (audio_file_url ?? null) ? "keep" : audio ? "update" : "delete",
  };
}
