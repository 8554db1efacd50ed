import type { ItemPageRecord } from "../../core/records/item";
import type { RecoveredAutosaveData } from "../../creative_tools";
import type { ItemUploadType } from "../records/item_editor_data";
import type { EditedAttachment } from "../records/item_editor_data";
import type { PostTicks } from "../upload/upload_fields";

export const EditMode = {
  NEW_POST: "new_post",
  NEW_PROMPT_RESPONSE: "new_prompt_response",
  TEMPLATE_PROMPT_RESPONSE: "template_prompt_response",
  EDIT_POST: "edit_post",
  COPY_AND_EDIT: "copy_and_edit",
} as const;
export type EditMode = (typeof EditMode)[keyof typeof EditMode];

/** For whom, and in answer to what, a post is made. */
export interface PostContext {
  /** Its author: see `authorOf`. */
  personId: string;
  taggedPersonId?: string;
  /** Or another name for what it is made for. */
  classId: string;
  promptId?: string;
  promptTemplateItemId?: string;
  /** The stored post that is changed, or the copy, and what it was when that began. */
  itemId?: string;
  itemVersion?: number;
  editId?: string;
  /** What a new post will be called, so that sending it a second time doesn't make a second post. */
  newItemId?: string;
  /** It was a change of a stored post, which has been deleted with all its files. */
  isPostDeleted?: boolean;
}

export interface NoteDraft {
  text: string;
  audio: string | null;
  /** In seconds. */
  audioTime: number;
  /** A recording that still went on, as a WAV. */
  unfinishedVoice?: { file: Blob; sampleRate: number };
}

/** Photos that were chosen, before they are on any page. */
interface PhotosDraft {
  files: Blob[];
  tags: string[];
}

/** Something on a page whose file had not gone up yet, and had no room on the device: it can't be brought back. */
export interface UnsavedObject {
  /** Its MIME type, or the word for what it was. */
  type: string;
  size?: number;
  /** Where this page had it. */
  url?: string;
}

export interface CanvasDraft extends RecoveredAutosaveData {
  unSavedObjects: UnsavedObject[];
  /** What had not gone up yet, by the address that the pages have for it. */
  files?: Record<string, Blob>;
}

/** What there is of a post so far. */
export type PostContent =
  | { type: "text"; data: NoteDraft }
  | { type: "photos"; data: PhotosDraft }
  | { type: "canvas"; data: CanvasDraft; attachment: EditedAttachment | null };

/** What is chosen in the steps after the post itself. */
export interface Chosen extends PostTicks {
  students: string[];
}

/** A post that somebody is working on, as this browser keeps it. */
export type UnfinishedPost = PostContext &
  PostContent & {
    chosen?: Chosen;
    editMode?: EditMode;
    /** Another one with each change. The upload carries it, so that the service can tell whether this has arrived. */
    id: string;
    /** Milliseconds since 1970. */
    timestamp: number;
    /** When a child first said of nameless work from an earlier day that it isn't theirs. */
    firstRefusal?: number;
  };

/** Made on a device that a class shares, where nobody had given their name for it. */
export const isNameless = ({ personId, classId }: PostContext): boolean => personId === classId;

/** An editor that was only opened has nothing to go on with. Pages may also have been moved, or taken from the stored ones. */
export function hasContent(content: PostContent, storedPages: readonly ItemPageRecord[] = []): boolean {
  if (content.type === "text") {
    const { text, audio, unfinishedVoice } = content.data;
    return Boolean(text.trim() || audio || unfinishedVoice);
  }
  if (content.type === "photos") return content.data.files.length > 0;
  const { pageData, recording } = content.data;
  return (
    recording !== undefined ||
    pageData.some(({ isDirty }) => isDirty) ||
    storedPages.some(({ item_page_id }, index) => item_page_id !== pageData[index]?.id)
  );
}

export function getEditMode(
  itemUploadType: ItemUploadType,
  { promptId, promptTemplateItemId }: PostContext,
): EditMode {
  if (itemUploadType === "edit") return EditMode.EDIT_POST;
  if (itemUploadType === "new") {
    return promptId ? EditMode.NEW_PROMPT_RESPONSE : EditMode.NEW_POST;
  }
  return promptTemplateItemId ? EditMode.TEMPLATE_PROMPT_RESPONSE : EditMode.COPY_AND_EDIT;
}
