import { loadDashboard } from "../../../console/account/dashboard";
import { reloadAccount } from "../../../core/account/open_account";
import { orTell } from "../../../console/alerts/or_tell";
import { isReaderFree, until } from "../../../console/data/free_reader";
import { badgeCountsService } from "../../../console/navigation/badge_counts_service";
import { navService } from "../../../console/navigation/nav_service";
import { renewWithBadge, renewWithChildren } from "../../../console/navigation/renew_with_badge";
import { ScreenController } from "../../../console/screen";
import { accountStore } from "../../../core/account/account_store";
import type { FeedActions } from "../../card/feed_card_place";
import { deletePost } from "../../records/moderation";
import type { PostEntry } from "../../records/posts";
import type { PagedList } from "../../../console/data/paged_list";
import { SeenStateBatcher } from "./seen_state_batcher";

/** Somebody may have been let in, or have left a child, since they signed in. False when they have been moved on. */
async function refreshChildren(): Promise<boolean> {
  const dashboard = await orTell(loadDashboard(false));
  const children = dashboard?.parent?.children_ids;
  if (children && children.join() !== accountStore.getChildrenIds().join()) await reloadAccount();
  return dashboard !== null;
}

/** Posts of one's children, which the service hears of once they were seen. */
export abstract class FamilyFeed extends ScreenController {
  abstract readonly list: PagedList<PostEntry>;
  readonly #batcher = new SeenStateBatcher();

  readonly actions: FeedActions = {
    deleteItemFn: deletePost,
    removeFromFeedFn: ({ item_id }) => this.list.remove(item_id),
  };

  see = (itemId: string): void => this.#batcher.see(itemId);

  refreshEntireFeed = (): void => this.list.refresh();

  override start(): void {
    this.#batcher.start();
    this.onLeave(() => this.#batcher.stop());
    this.onLeave(() => this.list.stop());
    void this.#open();
  }

  async #open(): Promise<void> {
    // The page's first screen opens with what has just come.
    const isTheirs = !navService.hasNavigated || (await refreshChildren());
    if (isTheirs && !this.signal.aborted) this.begin();
  }

  /** The account is up to date. */
  protected begin(): void {
    this.list.loadMoreItems();
    // Whoever reads on lowers the number of new posts while others come, but not that of their notifications.
    const news = () => [
      badgeCountsService.getParentHomeCount(),
      badgeCountsService.getParentNotificationCount(),
    ];
    this.onLeave(renewWithBadge(news, () => this.list.renew()));
    this.onLeave(renewWithChildren(() => this.#takeInChild()));
  }

  /** A teacher has let them in to another journal. With its posts the list begins anew. */
  async #takeInChild(): Promise<void> {
    await until(isReaderFree, this.signal);
    if (!this.signal.aborted) await refreshChildren();
  }
}
