import type { RecoveredAutosaveData } from "../../creative_tools";
import type { ItemUploadType } from "../making/post_attributes";
import type { EditedAttachment } from "../records/item_editor_data";

export const AutosaveEditMode = {
  NEW_POST: "new_post",
  NEW_PROMPT_RESPONSE: "new_prompt_response",
  TEMPLATE_PROMPT_RESPONSE: "template_prompt_response",
  EDIT_POST: "edit_post",
  COPY_AND_EDIT: "copy_and_edit",
} as const;
export type AutosaveEditMode = (typeof AutosaveEditMode)[keyof typeof AutosaveEditMode];

/** For whom, and in answer to what, a post is made. */
export interface AutosaveContext {
  /** Empty for the students of a shared device, who have no account here. */
  personId: string;
  taggedPersonId?: string;
  classId: string;
  promptId?: string;
  promptTemplateItemId?: string;
  /** The stored post that is changed, or the copy, and what it was when that began. */
  itemId?: string;
  itemVersion?: number;
  editId?: string;
  /** What a new post will be called, so that sending it a second time doesn't make a second post. */
  newItemId?: string;
  isNewerThanSent?: boolean;
}

export interface NoteDraft {
  text: string;
  audio: string | null;
  /** In seconds. */
  audioTime: number;
}

/** Something on a page whose file had not gone up yet: it can't be brought back. */
export interface UnsavedObject {
  /** Its MIME type, or the word for what it was. */
  type: string;
  size?: number;
}

export interface CanvasDraft extends RecoveredAutosaveData {
  unSavedObjects: UnsavedObject[];
}

/** A post that somebody is working on. */
export type AutosaveDraft = AutosaveContext & { editMode?: AutosaveEditMode } & (
    | { type: "text"; data: NoteDraft }
    | { type: "canvas"; data: CanvasDraft; attachment: EditedAttachment | null }
  );

/** The same, as this browser keeps it. */
export type AutosaveRecord = AutosaveDraft & {
  /** Another one with each save. */
  id: string;
  /** Milliseconds since 1970. */
  timestamp: number;
};

export function getEditMode(
  itemUploadType: ItemUploadType,
  { promptId, promptTemplateItemId }: AutosaveContext,
): AutosaveEditMode {
  if (itemUploadType === "edit") return AutosaveEditMode.EDIT_POST;
  if (itemUploadType === "new") {
    return promptId ? AutosaveEditMode.NEW_PROMPT_RESPONSE : AutosaveEditMode.NEW_POST;
  }
  return promptTemplateItemId ? AutosaveEditMode.TEMPLATE_PROMPT_RESPONSE : AutosaveEditMode.COPY_AND_EDIT;
}
