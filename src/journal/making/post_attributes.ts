import type { Activity } from "../../core/records/activity";
import type { ItemAttachmentTargetType } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import type { Discussion, NavBarButton } from "../../creative_tools";
import type { UnfinishedPost } from "../unfinished/unfinished_post";
import type { ItemEditorData, ItemUploadType } from "../records/item_editor_data";
import type { PostStep } from "./next_step";

export const LOSE_CHANGES = "Are you sure you want to cancel editing? Your changes won't be saved.";

/** What the screen around a post that is being made says about it, and does for it. */
export interface PostAttributes {
  itemUploadType: ItemUploadType;
  /** A stored post, a copy or a template. A new post without one begins with the choice of its kind. */
  originalItem?: ItemEditorData;
  /** What was kept when the making of the post was interrupted: it goes on with that. */
  unfinished?: UnfinishedPost;
  /** What people say about a stored post. */
  discussion?: Discussion;
  classId?: string;
  /** The activity that the post answers. */
  activity?: Activity;
  /** A visitor tries what students would do. At the end they may sign up, or nothing is sent. */
  isTryItMode?: boolean;
  /** The student for whom the post is made. */
  studentId?: string;
  /** What the post will be attached to. */
  attachmentTargetType?: ItemAttachmentTargetType;
  /** It becomes part of an activity. */
  isAttachment?: boolean;
  /** What it is made for, by a name of its own. Whoever asked for the post offers there what was interrupted. */
  madeFor?: string;
  /** In place of the usual title above the kinds of posts. */
  initialTitle?: string;
  hiddenNavBarButtons?: readonly NavBarButton[];
  /** The screen itself looks after changes that would be lost. */
  ignoreUnsavedChanges?: boolean;
  /** Names for the reports, before and after the post's first Done. */
  createFlowType?: string;
  creativeFlowType?: string;

  /** Leaves the post, after a question when something would be lost. */
  closeScreenFn(skipQuestion?: boolean): void;
  uploadItemFn(upload: PostUpload): Promise<UploadOutcome>;
  /** It has arrived, and nothing here needs to be kept any more: leads on. */
  arrivedFn(item: ItemRecord, isDraft: boolean): void;
  trackEventFn?(step: TrackedStep): void;
}

/** What goes along with the zip, in the address of the request. */
export interface ItemUploadParams {
  type: "new_item" | "update_item";
  /** Only for the page that sends the post. */
  is_draft: boolean;
  used_autosave_recovery?: true;
  debug_item_id?: string;
  /** Names what the upload brings, so that one can ask later whether it has arrived. */
  upload_id?: string;
  /** Of a stored post: what it was when its editing began. */
  version?: number;
  /** The same until somebody opens the page again. */
  edit_id?: string;
  /** Leaves the stored post as it is, and makes another one of the change. */
  keep_both?: true;
  user_id?: string;
  lti_launch_id?: string;
  /** Only after somebody has tried an activity, and signed up. */
  class_id?: string;
  prompt_id?: string;
}

export interface PostUpload {
  zipFile: Blob;
  params: ItemUploadParams;
}

export interface TrackedStep {
  step: PostStep;
  itemType?: string;
  /** The class has no post yet. */
  isFirst: boolean;
}

/**
 * Nothing when the post hasn't arrived, which the person knows then; "deleted" when there is nothing left to change; "no access"
 * when they can't post there any more, and are being led home.
 */
export type UploadOutcome = ItemRecord | "deleted" | "no access" | undefined;
