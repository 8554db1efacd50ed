/*
 * Runs the feed with the posts of all of a family's children. The base class first makes sure the
 * account is up to date and then calls begin, which marks the feed as ready, loads its first page
 * and listens for children being added or removed. Replies of the list also set or clear the age
 * limit that the screen shows.
 */
import { observable } from "mobx";
import { navService } from "../../../console/navigation/nav_service";
import { accountStore } from "../../../core/account/account_store";
import type { JournalFeedPage } from "../../../core/records/item";
import { trackScreenEvent } from "../../../core/tracking/analytics";
import { createPostFeed } from "../post_feed";
import { FAMILY_FEED, FAMILY_PAGES } from "../questions";
import { FamilyFeed } from "./family_feed";
import { onChildrenChange } from "./on_children_change";

/** Older posts are only in the journals themselves. */
interface AgeLimit {
  detail_text?: string;
}

/** The newest posts of all one's children. */
export class FamilyFeedController extends FamilyFeed {
  @observable accessor maxDaysTriggered: AgeLimit | null = null;
  /**
   * Stays false when the account could not be checked, as begin isn't called then, and the screen
   * keeps its progress circle.
   */
  @observable accessor isReady = false;

  readonly list = createPostFeed<JournalFeedPage & { max_days_triggered?: AgeLimit }>({
    path: FAMILY_FEED,
    ...FAMILY_PAGES,
    getParams: () => ({}),
    onReply: ({ max_days_triggered }) => {
      this.maxDaysTriggered = max_days_triggered ?? null;
    },
  });

  get hasChildren(): boolean {
    return accountStore.getChildrenIds().length > 0;
  }

  override start(): void {
    trackScreenEvent("viewFamilyHome", "feed");
    super.start();
  }

  protected override begin(): void {
    this.isReady = true;
    super.begin();
    this.onLeave(onChildrenChange(this.refreshEntireFeed));
  }

  goToJournals = (): void => {
    trackScreenEvent("clickGoToJournals", "feed");
    navService.goToPath("/family/journals");
  };
}
