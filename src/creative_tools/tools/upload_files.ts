import { IMAGE_MIME_TYPES } from "../../core/assets/file_types";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";
import { chooseFiles } from "../../media";
import { placeAssets } from "../assets/place_assets";

export const uploadFiles: EditorAction = {
  label: "Upload",
  testID: ":add-file",
  icon: ImageAssets.Icons.photo_upload_black,
  instrument: "CreativeTools:UploadFile",
  keys: "u",
  async run(editor, frame) {
    const files = await chooseFiles(IMAGE_MIME_TYPES, true, "library");
    if (files.length) await placeAssets(editor, files, { shortcutToReplace: frame });
  },
};
