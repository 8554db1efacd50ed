import { observable, observableRef, runInAction } from "mobx";
import { whileConsoleRuns } from "../../console/lifetime";
import { router } from "../../console/router/console_router";
import { flagStore } from "../../core/flags/flag_store";
import type { ApprovalInfoEntry } from "../../core/records/item";
import { clearWithUser } from "../../core/store/user_data";
import type { PostEntry } from "../records/posts";

/** The activities feed keeps its activities here. */
type KeptEntry = PostEntry | { prompt_id: string };

/** The feed that somebody left to change a post or an answer: they come back to the same place in it. */
export class FeedStateService {
  @observableRef accessor items: readonly KeptEntry[] = [];
  /** What "Approve All" approves, also what isn't loaded yet. */
  @observableRef accessor unapprovedItemInfo: readonly ApprovalInfoEntry[] = [];
  @observable accessor lastPagingKey: string | null = null;
  @observable accessor finishedLoading = false;
  /** The post that is being changed, and the feed from which that began. */
  @observable accessor editingItemId: string | null = null;
  @observable accessor feedPath: string | null = null;
  /** What was open over the feed. */
  @observable accessor viewingJournalModalId: string | null = null;
  @observable accessor viewingActivityModalId: string | null = null;

  constructor() {
    clearWithUser({ clearUserData: () => this.reset(), clearRoleData: () => this.reset() });
    whileConsoleRuns(() => this.reset());
  }

  reset(): void {
    runInAction(() => {
      this.items = [];
      this.unapprovedItemInfo = [];
      this.lastPagingKey = null;
      this.finishedLoading = false;
      this.editingItemId = null;
      this.feedPath = null;
      this.viewingJournalModalId = null;
      this.viewingActivityModalId = null;
    });
  }

  /** Somebody opens the editor from the feed on show. */
  startEditing(itemId: string): void {
    runInAction(() => {
      this.editingItemId = itemId;
      this.feedPath = router.location.path;
    });
  }

  /** The post is up to date again. */
  finishEditing(): void {
    this.editingItemId = null;
  }

  /** Whether the feed on show is the one from which the changed post was opened. */
  shouldRestoreItemModal(): boolean {
    return (
      flagStore.isOn("enable-feed-state") &&
      this.editingItemId !== null &&
      this.feedPath === router.location.path
    );
  }

  shouldScrollToEditedItem(): boolean {
    return this.shouldRestoreItemModal() && this.keeps(this.editingItemId!);
  }

  /** Somebody has left the journal for this very post, and not opened it by its address. */
  keeps(itemId: string): boolean {
    return (
      itemId === this.editingItemId &&
      this.items.some((entry) => "type" in entry && entry.type === "item" && entry.item.item_id === itemId)
    );
  }

  shouldRestoreJournalItemModal(): boolean {
    return this.shouldRestoreItemModal() && this.viewingJournalModalId === this.editingItemId;
  }

  shouldRestoreResponses(): boolean {
    return this.shouldRestoreItemModal() && this.viewingActivityModalId !== null;
  }
}

export const feedStateService = new FeedStateService();
