import { isDataUrl } from "../../core/assets/file_types";
import type { Size } from "../../core/records/item";
import type { FileAction, LegacyUploadManifest } from "../../core/records/item_upload";
import type { ItemEditorData } from "../records/item_editor_data";
import type { PostPackage, UploadFields } from "./post_package";

/** What became of the files of a stored post. */
export interface EditActions {
  rear_image_action: FileAction;
  audio_action: FileAction;
}

/**
 * A note, or an edit of a post that has no pages: only its words and its voice can be changed. Without `actions` the post
 * is a new one.
 */
export function notePackage(
  item: ItemEditorData,
  { width, height }: Size,
  fields: UploadFields,
  actions?: EditActions,
): PostPackage {
  const entries: PostPackage["entries"] = {};
  const pack = (file_name: string, content: string | null, isChanged: boolean) => {
    if (!content || !isChanged) return {};
    entries[file_name] = content;
    return { file_name };
  };
  const { backgroundImageData: picture, audio, audioTime: length, text } = item;
  const isNewPicture = !actions || actions.rear_image_action === "update";
  const files: LegacyUploadManifest["files"] = {};
  if (actions || picture) {
    files.rear_image = { width, height, ...pack("rear_image.png", picture, isNewPicture) };
  }
  if (actions || audio) {
    files.audio_recording = { length, ...pack("audio_recording.mp3", audio, isDataUrl(audio)) };
  }
  const manifest: LegacyUploadManifest = {
    ...fields,
    metadata: text ? { text: { content: text } } : {},
    files,
  };
  if (actions) {
    files.rear_image!.action = actions.rear_image_action;
    files.audio_recording!.action = actions.audio_action;
    files.drawing_image = files.text_image = { width, height, action: "keep" };
    manifest.questions_json = item.questions ?? {};
    manifest.question_responses_json = item.question_responses ?? {};
  }
  return { manifest, entries };
}
