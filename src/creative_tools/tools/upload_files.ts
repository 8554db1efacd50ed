/*
 * Lets people choose several files and places them on the page, in the response frame if there is
 * one.
 */
import { AUDIO_MIME_TYPES, IMAGE_MIME_TYPES, VIDEO_MIME_TYPES } from "../../core/assets/file_types";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";
import { chooseFiles } from "../../media";
import { placeAssets } from "../assets/place_assets";

/**
 * Kept apart from the audio types, which are added just outside the phone app.
 */
const PICTURES = [...IMAGE_MIME_TYPES, ...VIDEO_MIME_TYPES];

export const uploadFiles: EditorAction = {
  label: "Upload",
  testID: ":add-file",
  icon: ImageAssets.Icons.photo_upload_black,
  instrument: "CreativeTools:UploadFile",
  keys: "u",
  async run({ canvas }, frame) {
    const files = isMobileWebviewApp()
      ? // The phone app takes a while to hand them over.
        await canvas.whileLoadingFiles(() => chooseFiles(PICTURES, true, "library"))
      : await chooseFiles([...PICTURES, ...AUDIO_MIME_TYPES], true, "library");
    // With an empty choice placeAssets isn't called, and a response frame stays as it is.
    if (files.length) await placeAssets(canvas, files, { shortcutToReplace: frame });
  },
};
