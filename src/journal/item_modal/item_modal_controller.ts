import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { accountService } from "../../console/account/account_service";
import { alertService } from "../../console/alerts/alert_service";
import { FEED_TYPES } from "../../console/constants/states";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { utilService } from "../../console/utils/util_service";
import { getLtiLaunchId } from "../../core/account/lti_launch";
import { APPROVAL_STATUS, ItemAttachmentTargetType } from "../../core/records/enums";
import type { ErrorDict } from "../../core/records/errors";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { feedStateService } from "../feeds/feed_state_service";
import { loadAllComments, setComments } from "../records/comments";
import type { HeldItem } from "../records/held_item";
import { loadItem, refreshApprovedItem } from "../records/load_item";
import * as moderation from "../records/moderation";
import { conversationParams } from "../records/translation";
import type { ItemModalOptions } from "./item_modal_options";
import { getPostTitle } from "./post_title";

const SENT_WITH_WORDS: (string | undefined)[] = [
  ItemAttachmentTargetType.MESSAGE,
  ItemAttachmentTargetType.ANNOUNCEMENT,
];

/** One post over everything else, with all its comments. It closes with the post. */
export class ItemModalController {
  /** Nothing until it has come. */
  @observableRef accessor item: HeldItem | null = null;
  @observable accessor hasFailed = false;
  /** Enlarged, the page is dragged about; the dialog must not take that for itself. */
  @observable accessor disableCloseModalGesture = false;
  #hasEnded = false;

  constructor(
    private readonly itemId: string,
    readonly options: ItemModalOptions,
    private readonly dialog: OpenDialog<unknown>,
  ) {}

  /** Answers what ends with the dialog. */
  start(): () => void {
    const hadChat = utilService.isChatbotButtonVisible();
    utilService.setChatbotButtonVisible(false);
    void this.#load();
    let isOnTheWay = false;
    // Whoever goes on to another place, or back, leaves the post.
    const stop = reaction(
      () => router.location.absoluteUrl,
      () => {
        isOnTheWay = true;
        this.dialog.dismiss();
      },
    );
    return () => {
      stop();
      this.#hasEnded = true;
      this.#showLastComments();
      if (isOnTheWay) return;
      // The way back from the post's editor leads here again, any other way doesn't.
      runInAction(() => (feedStateService.viewingJournalModalId = null));
      if (hadChat) utilService.setChatbotButtonVisible(true);
    };
  }

  /** As the feed behind shows them. */
  #showLastComments(): void {
    const { item } = this;
    if (!item) return;
    runInAction(() => (item.showingAllComments = false));
    setComments(item, item);
  }

  async #load(): Promise<void> {
    const { item, feedType, conversationInfo } = this.options;
    const isOnBlog = feedType === FEED_TYPES.blog;
    // Those two know more of the post than the lists that name it.
    if (item && !isOnBlog && !SENT_WITH_WORDS.includes(item.attachment_target_type)) {
      this.#show(item);
      if (!item.showingAllComments) {
        await loadAllComments(item);
        if (this.#hasEnded) this.#showLastComments();
      }
      return;
    }
    const params = {
      class_id: router.current?.params.classId,
      ...conversationParams(conversationInfo),
    };
    try {
      this.#show((await loadItem(this.itemId, params, feedType)).item);
    } catch (error) {
      runInAction(() => (this.hasFailed = true));
      void utilService.handleRequestError(error as ErrorDict);
    }
  }

  #show(item: HeldItem): void {
    runInAction(() => {
      item.showingAllComments = item.num_comments <= item.comments.objects.length;
      this.item = item;
    });
  }

  @computed get modalTitle(): string {
    const { options, item } = this;
    return options.promptTitle ?? (item ? getPostTitle(item) : "Kivora");
  }

  get canDecide(): boolean {
    return accountService.isInstructor() && this.item !== null && moderation.isWaiting(this.item);
  }

  readonly closeModal = (): void => this.dialog.close(this.item);

  readonly setZoomed = (isZoomed: boolean): void => {
    runInAction(() => (this.disableCloseModalGesture = isZoomed));
  };

  readonly approveSingleItem = (item: HeldItem): void =>
    void this.#decide(item, "Approving...", moderation.approveSingleItemAsync);

  readonly sendBackAsDraftItem = (item: HeldItem): void =>
    void this.#decide(item, "Sending back as draft...", moderation.sendBackSingleItemAsDraft);

  async #decide(item: HeldItem, message: string, decide: (item: HeldItem) => Promise<unknown>) {
    if (!(await withSpinnerWhileBusy(item, message, decide))) return;
    const { onApprovalFn, feedType } = this.options;
    onApprovalFn?.(item);
    if (feedType === FEED_TYPES.unapproved) this.closeModal();
    else if (item.approval_status === APPROVAL_STATUS.APPROVED) await refreshApprovedItem(item);
  }

  readonly deleteItem = async (item: HeldItem): Promise<void> => {
    if (!(await withSpinnerWhileBusy(item, "Deleting...", moderation.deleteSingleItemAsync))) return;
    this.options.onDeleteFn?.(item);
    const lti_launch_id = getLtiLaunchId();
    if (lti_launch_id) {
      navService.goToPath(`/item/${encodeURIComponent(item.item_id)}`).setSearch({ lti_launch_id });
    } else {
      this.closeModal();
    }
  };
}

/** Nothing else can be pressed from the moment on when the service is asked. */
async function withSpinnerWhileBusy<Reply>(
  item: HeldItem,
  message: string,
  decide: (item: HeldItem) => Promise<Reply>,
): Promise<Reply> {
  let spinner: OpenDialog | undefined;
  const stop = reaction(
    () => item.approveRequest?.isLoading,
    (isBusy) => {
      spinner?.close(undefined);
      spinner = isBusy ? alertService.openSpinnerModal(message) : undefined;
    },
  );
  try {
    return await decide(item);
  } finally {
    stop();
    spinner?.close(undefined);
  }
}
