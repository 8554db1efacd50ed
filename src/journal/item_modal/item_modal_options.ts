import type { ItemRecord } from "../../core/records/item";
import type { PaletteColor } from "../../design/core/palette";
import type { FeedCardPlace } from "../card/feed_card_place";
import type { Post } from "../records/posts";

/** What a feed passes on with a post that opens large. */
export interface ItemModalOptions extends FeedCardPlace {
  /** Without it the post is loaded. */
  item?: Post;
  /** In its place, as a code has brought it. */
  scannedPost?: ItemRecord;
  startPageIndex?: number;
  /** The film on that page that plays at once. */
  activePayloadIndex?: number;
  /** Stands in place of the title made from the post. */
  promptTitle?: string;
  /** A comment that somebody came for, and what they came to do. */
  commentId?: string;
  loginAction?: "feed" | "like" | "comment";
  /** More buttons below the post. They get what the dialog knows and can do. */
  buttonActions?: readonly PostButton[];
}

interface PostButton {
  title: string;
  color?: PaletteColor;
  onClick: (modal: { item: Post | null; closeModal: () => void }) => void;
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
