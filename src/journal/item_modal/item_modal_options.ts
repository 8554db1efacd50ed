import type { PaletteColor } from "../../design/core/palette";
import type { HeldItem } from "../records/held_item";
import type { ConversationInfo } from "../records/translation";

/** What a feed passes on with a post that opens large. */
export interface ItemModalOptions {
  /** Without it the post is loaded. */
  item?: HeldItem;
  /** The post was sent in a message. */
  conversationInfo?: ConversationInfo;
  feedType?: string;
  openPageIndex?: number;
  /** The film on that page that plays at once. */
  activePayloadIndex?: number;
  preventTaggedStudentClicks?: boolean;
  showTeacherDraftOverlay?: boolean;
  /** Stands in place of the title made from the post. */
  promptTitle?: string;
  /** A comment that somebody came for, and what they came to do. */
  commentId?: string;
  loginAction?: "feed" | "like" | "comment";
  /** More buttons below the post. They get what the dialog knows and can do. */
  buttonActions?: readonly PostButton[];
  /** The feed takes the post out of its list, or brings it up to date. */
  onApprovalFn?: (item: HeldItem) => void;
  onDeleteFn?: (item: HeldItem) => void;
  onSkillsUpdateFn?: (item: HeldItem) => void;
  onPinItemFn?: (item: HeldItem) => Promise<unknown>;
  onUnpinItemFn?: (item: HeldItem) => Promise<unknown>;
}

interface PostButton {
  title: string;
  color?: PaletteColor;
  onClick: (modal: { item: HeldItem | null; closeModal: () => void }) => void;
}

/** What the preview of an activity's post offers. */
export interface ItemImageModalOptions {
  /** Of the activity. */
  name?: string;
  presentFn?: () => void;
  assignShareFn?: () => void;
  shouldShowPresentBtn?: boolean;
  shouldShowShareBtn?: boolean;
  shareText?: string;
}
