import type { JournalFilter } from "../../console/navigation/journal_path";
import type { PostPlace } from "../records/load_item";
import type { Post } from "../records/posts";

/** What the feed around a post does with it. What is absent isn't offered there. */
export interface FeedActions {
  approveItemFn?: (item: Post) => unknown;
  sendBackAsDraftItemFn?: (item: Post) => unknown;
  deleteItemFn?: (item: Post) => unknown;
  pinItemFn?: (item: Post) => Promise<unknown>;
  unpinItemFn?: (item: Post) => Promise<unknown>;
  /** The post no longer belongs there. Where it was deleted, or no longer waits, the feed sees for itself. */
  removeFromFeedFn?: (item: Post) => void;
  onSkillsUpdateFn?: (item: Post) => void;
  /** People are only named there. */
  preventTaggedStudentClicks?: boolean;
}

export interface FeedCardPlace extends FeedActions, PostPlace {
  /** By itself: in the item modal or on a page of its own. */
  notClickable?: boolean;
  /** To what the feed is narrowed. */
  filter?: JournalFilter;
  /** False shows a draft at once. */
  showTeacherDraftOverlay?: boolean;
  /** Somebody came to write one: its field is open. */
  beginsComment?: boolean;
  /** It stands among all answers to its activity already. */
  isAmongAnswers?: boolean;
  /** What stands around the post makes room for its editor, unless that is in another tab of a launch. */
  onOpenEditor?: (isInOtherTab: boolean) => void;
}
