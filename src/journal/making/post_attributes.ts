import type { Activity } from "../../core/records/activity";
import type { ItemAttachmentTargetType } from "../../core/records/enums";
import type { NavBarButton } from "../../creative_tools";
import type { ItemEditorData } from "../records/item_editor_data";
import type { ItemUploadParams } from "../upload/upload_fields";

/** A duplicate is a copy that the service has made already. */
export type ItemUploadType = "new" | "edit" | "duplicate";

/** What the screen around a post that is being made says about it, and does for it. */
export interface PostAttributes {
  itemUploadType: ItemUploadType;
  /** A stored post, a copy or a template. A new post without one begins with the choice of its kind. */
  originalItem?: ItemEditorData;
  classId?: string;
  /** The activity that the post answers. */
  promptObj?: Activity;
  /** A visitor tries what students would do. At the end they may sign up, or nothing is sent. */
  isTryItMode?: boolean;
  /** The student for whom the post is made. */
  currentUserId?: string;
  /** What the post will be attached to. */
  attachmentTargetType?: ItemAttachmentTargetType;
  /** It becomes part of an activity. */
  isAttachment?: boolean;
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
  /** Sends it, and leads on. */
  uploadItemFn(upload: PostUpload): void;
  trackEventFn?(step: TrackedStep): void;
}

export interface PostUpload {
  zipFile: Blob;
  params: ItemUploadParams;
  /** The post has arrived. To be called before the page leads anywhere. */
  onUploadSuccess(): void;
  /** It hasn't, and the person knows. */
  onUploadFail(): void;
}

export interface TrackedStep {
  modalState: string;
  originalItemType?: string;
  /** The class has no post yet. */
  firstItem: boolean;
}
