import { convertFileToAssetData } from "../../core/assets/asset_data";
import { IMAGE_MIME_TYPES } from "../../core/assets/file_types";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";
import { chooseFiles } from "../assets/choose_files";
import { placeAssets } from "../assets/place_assets";

export const uploadFiles: EditorAction = {
  label: "Upload",
  testID: ":add-file",
  icon: ImageAssets.Icons.photo_upload_black,
  instrument: "CreativeTools:UploadFile",
  keys: "u",
  async run(editor, frame) {
    const files = await chooseFiles(IMAGE_MIME_TYPES, true);
    if (!files.length) return;
    const assets = files.map((file) => convertFileToAssetData(file));
    await placeAssets(editor, assets, { shortcutToReplace: frame });
  },
};
