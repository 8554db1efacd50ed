import { ItemType } from "../../core/records/enums";
import { canvasPackage } from "./canvas_package";
import { notePackage, type EditActions } from "./note_package";
import { packZip } from "./post_package";
import { getUploadFields, type FinishedPost } from "./upload_fields";

const NO_SIZE = { width: 0, height: 0 };

/** The zip in which a post travels. `actions` tell what became of the files of a stored post without pages. */
export async function packPost(post: FinishedPost, actions: EditActions): Promise<Blob> {
  const { itemData, itemUploadType } = post;
  const fields = getUploadFields(post);
  if (itemData.canvasUpload) return packZip(await canvasPackage(itemData, fields));
  // Their pages come from the editor alone: without them the service would drop what it has.
  if (itemData.primary_item_type === ItemType.COLLECTION)
    throw new Error("The pages of the post are missing.");
  const stored = itemUploadType === "new" ? undefined : actions;
  return packZip(notePackage(itemData, itemData.main_image_size ?? NO_SIZE, fields, stored));
}
