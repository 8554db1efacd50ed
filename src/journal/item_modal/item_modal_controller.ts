import { computed, observable, observableRef, reaction, when } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { isChatbotButtonVisible, setChatbotButtonVisible } from "../../console/navigation/chat_button";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { ItemAttachmentTargetType } from "../../core/records/enums";
import { flash, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { feedStateService } from "../feeds/feed_state_service";
import { loadAllComments } from "../records/comments";
import { loadItem } from "../records/load_item";
import {
  approvePost,
  approvePostInSight,
  deleteFromQueue,
  deletePost,
  sendBackPost,
} from "../records/moderation";
import { posts, type Post } from "../records/posts";
import { asksForDecision, isUndecided } from "../records/undecided";
import type { ItemModalOptions } from "./item_modal_options";
import { getPostTitle } from "./post_title";

const SENT_WITH_WORDS: (string | undefined)[] = [
  ItemAttachmentTargetType.MESSAGE,
  ItemAttachmentTargetType.ANNOUNCEMENT,
];

const APPROVED_MS = 1500;

/** One post over everything else, with all its comments. It closes with the post. */
export class ItemModalController {
  /** Nothing until it has come. */
  @observableRef accessor item: Post | null = null;
  @observable accessor hasFailed = false;
  /** Enlarged, the page is dragged about; the dialog must not take that for itself. */
  @observable accessor disableCloseModalGesture = false;

  constructor(
    private readonly itemId: string,
    readonly options: ItemModalOptions,
    private readonly dialog: OpenDialog<unknown>,
  ) {}

  /** Answers what ends with the dialog. */
  start(): () => void {
    const hadChat = isChatbotButtonVisible();
    setChatbotButtonVisible(false);
    const visit = new AbortController();
    void this.#load(visit.signal);
    let isOnTheWay = false;
    // Whoever goes on to another place, or back, leaves the post.
    const stop = reaction(
      () => router.location.absoluteUrl,
      () => {
        isOnTheWay = true;
        this.dialog.dismiss();
      },
    );
    // Somebody has deleted it, perhaps on another device.
    const stopWatching = when(
      () => this.item !== null && !posts.isThere({ type: "item", item: this.item }),
      this.closeModal,
    );
    return () => {
      visit.abort();
      stop();
      stopWatching();
      if (isOnTheWay) return;
      // The way back from the post's editor leads here again, any other way doesn't.
      feedStateService.viewingJournalModalId = null;
      if (hadChat) setChatbotButtonVisible(true);
    };
  }

  async #load(signal: AbortSignal): Promise<void> {
    const { scannedPost, item = scannedPost && posts.take(scannedPost), ...place } = this.options;
    const isOnBlog = place.feedType === FEED_TYPES.blog;
    // Those two know more of the post than the lists that name it.
    if (item && !isOnBlog && !SENT_WITH_WORDS.includes(item.attachment_target_type)) {
      this.#show(item);
      await loadAllComments(item);
      return;
    }
    try {
      const params = { class_id: router.current?.params.classId };
      this.#show(await loadItem(this.itemId, place, params, { signal }));
    } catch (error) {
      this.hasFailed = true;
      await tellError(error);
      // In a learning platform there is nothing behind it.
      if (!signal.aborted && !isLtiSession()) this.closeModal();
    }
  }

  #show(item: Post): void {
    this.item = item;
    // Whoever decides about it also rates it, with the stars of its class.
    const { class_id = "" } = item;
    if (this.canDecide && accountStore.canAccessToClass(class_id)) classDataManager.bring(class_id);
  }

  @computed get modalTitle(): string {
    const { options, item } = this;
    return options.promptTitle ?? (item ? getPostTitle(item) : "Kivora");
  }

  get #isInQueue(): boolean {
    return this.options.feedType === FEED_TYPES.unapproved;
  }

  get canDecide(): boolean {
    const { item, options } = this;
    return accountStore.isInstructor() && item !== null && asksForDecision(item, options.feedType);
  }

  readonly closeModal = (): void => this.dialog.close(this.item);

  /** It was changed in another tab of the launch, of which this page hears nothing. */
  readonly showAnew = (): void => {
    navService.goToPath(`/lti/item/${encodeURIComponent(this.itemId)}`);
  };

  readonly setZoomed = (isZoomed: boolean): void => {
    this.disableCloseModalGesture = isZoomed;
  };

  readonly approve = async (post: Post): Promise<void> => {
    const approve = this.#isInQueue ? approvePost : approvePostInSight;
    if (!(await withSpinnerWhileBusy(post, "Approving...", approve))) return;
    if (this.#isInQueue) this.closeModal();
    // Nothing else would tell: only the buttons have gone.
    else void flash({ i18nKey: "promptView:responseStatus.approved" }, APPROVED_MS);
  };

  readonly sendBack = async (post: Post): Promise<void> => {
    const isDone = await withSpinnerWhileBusy(post, "Sending back as draft...", sendBackPost);
    if (isDone && this.#isInQueue) this.closeModal();
  };

  readonly delete = async (post: Post): Promise<void> => {
    const remove = this.#isInQueue ? deleteFromQueue : deletePost;
    if (!(await withSpinnerWhileBusy(post, "Deleting...", remove))) {
      // It may have been unwanted on the blog alone.
      if (this.#isInQueue && !isUndecided(post)) this.closeModal();
      return;
    }
    // The page of the post alone would have nothing to show.
    if (isLtiSession()) navService.goToClassFeedForItem({ ...post, class_id: post.class_id ?? "" });
  };
}

/** Nothing else can be pressed from the moment on when the service is asked. */
async function withSpinnerWhileBusy(
  post: Post,
  message: string,
  decide: (post: Post) => Promise<boolean>,
): Promise<boolean> {
  const stop = when(
    () => Boolean(post.isBusy),
    () =>
      void withSpinner(
        message,
        when(() => !post.isBusy),
      ),
  );
  try {
    return await decide(post);
  } finally {
    stop();
  }
}
