/*
 * Loads the post that the route names and decides by sign-in where it is seen. For a visitor it is
 * stored in item, from which the screen draws it; somebody signed in is sent to a feed, or to the
 * start page if openInFeed refuses. A failure leads to the account home, with the error told
 * there.
 */
import { observableRef } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { FEED_TYPES } from "../../console/constants/states";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId } from "../../core/account/lti_launch";
import { loadItem } from "../records/load_item";
import { isWaiting, type Post } from "../records/posts";
import { emailNotificationService } from "../../console/navigation/email_notification_service";
import { openInFeed } from "./open_in_feed";

/**
 * Where the links in e-mails lead. Whoever is signed in goes on to the feed in which the post stands, and finds it open
 * there; visitors see it here.
 */
export class ItemNotificationController extends ScreenController {
  readonly #itemId = this.route.params.itemId ?? "";
  /** For visitors alone. */
  @observableRef accessor item: Post | null = null;

  /**
   * Read once, when the controller is made, so that later moves don't change the answer.
   */
  readonly isFromWithin = navService.hasNavigated;

  get isFamily(): boolean {
    // Without a signed-in role, the role in the link decides.
    return (accountStore.currentRole ?? this.route.params.role) === "parent";
  }

  get feedType(): string {
    return this.item && isWaiting(this.item) ? FEED_TYPES.unapproved : FEED_TYPES.approved;
  }

  override start(): void {
    void this.#load();
  }

  async #load(): Promise<void> {
    const { share_token } = this.route.params;
    const params = { share_token, lti_launch_id: getLtiLaunchId() ?? undefined };
    emailNotificationService.processEmailData();
    try {
      const item = await loadItem(this.#itemId, {}, params);
      // The screen may have been left during the wait; a late answer must not move anybody away
      // from where they are now.
      if (this.signal.aborted) return;
      if (!accountStore.isLoggedIn()) this.item = item;
      else if (!openInFeed(item)) navService.goToPath("/", true);
    } catch (error) {
      if (this.signal.aborted) return;
      navService.goToAccountHome();
      void tellError(error);
    }
  }

  readonly loginClicked = (): void => {
    emailNotificationService.performActionWhenAuthenticated("feed");
    // The whole path becomes one encoded segment: /a/7 gives /login/%2Fa%2F7. The search is
    // emptied and doesn't go along.
    router.location.setPath(`/login/${encodeURIComponent(router.location.path)}`).setSearch({});
  };
}
