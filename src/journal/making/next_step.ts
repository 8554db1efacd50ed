import { FolderSelectionMode, ItemType } from "../../core/records/enums";
import type { ItemUploadType } from "../records/item_editor_data";

export type PostStep =
  | "choose_type"
  | "create_item"
  | "uploading_file"
  | "loading_item"
  | "edit_item"
  | "edit_text"
  | "edit_drawing"
  | "edit_audio"
  | "tag_students"
  | "tag_folders"
  | "uploading_item";

/** What decides how a post goes on. */
export interface PostSituation {
  itemUploadType: ItemUploadType;
  itemType?: string;
  /** Posts without one, and those of families, belong to no class journal. */
  hasClass: boolean;
  isStudent: boolean;
  isInstructor: boolean;
  /** Only the whole class is signed in. */
  isSharedDevice: boolean;
  /** A teacher works in a student's place. */
  isForStudent: boolean;
  hasActivity: boolean;
  /** A visitor tries an activity. */
  isTryIt?: boolean;
  /** The post becomes part of an activity, a message or an announcement. */
  isAttachment: boolean;
  folderSelectionMode?: string;
}

export type NextStep = "edit_item" | "edit_drawing" | "tag_students" | "tag_folders" | "sign_up" | "post";

/** These older kinds, and notes, have no pages to draw on. */
const WITHOUT_PAGES: (string | undefined)[] = [ItemType.VIDEO, ItemType.TEXT, ItemType.LINK, ItemType.PDF];

export const hasNoPages = (itemType?: string): boolean => WITHOUT_PAGES.includes(itemType);

/** After a new post has been drawn, or a stored one was opened. */
export function firstStep(post: PostSituation): NextStep {
  if (hasNoPages(post.itemType)) return "edit_item";
  if (post.itemUploadType !== "new") return "edit_drawing";
  if (post.isTryIt) return "sign_up";
  if (!post.hasClass) return "post";
  if (post.isInstructor) return post.isAttachment || post.hasActivity ? "post" : "tag_students";
  if (post.isSharedDevice && !post.hasActivity) return "tag_students";
  return foldersOrPost(post);
}

export function stepAfter(step: "edit_item" | "tag_students" | "tag_folders", post: PostSituation): NextStep {
  if (post.isAttachment || step === "tag_folders") return "post";
  if (post.isTryIt) return "sign_up";
  const isNew = post.itemUploadType === "new";
  if (step === "tag_students") return isNew ? foldersOrPost(post) : "post";
  if (post.itemUploadType === "edit") return "post";
  const isDecided =
    post.isForStudent || (post.isStudent && (!isNew || post.hasActivity || !post.isSharedDevice));
  if (!isDecided) return "tag_students";
  return isNew ? foldersOrPost(post) : "post";
}

/** After Done in the editor, for posts that are stored already. */
export function stepAfterEditor(post: PostSituation): NextStep {
  const isTeachersCopy = post.itemUploadType === "duplicate" && post.isInstructor && !post.hasActivity;
  return isTeachersCopy ? "tag_students" : "post";
}

function foldersOrPost({ hasActivity, folderSelectionMode: mode, isInstructor }: PostSituation): NextStep {
  const isAsked =
    mode === FolderSelectionMode.TEACHER_STUDENT || (mode === FolderSelectionMode.TEACHER && isInstructor);
  return isAsked && !hasActivity ? "tag_folders" : "post";
}
