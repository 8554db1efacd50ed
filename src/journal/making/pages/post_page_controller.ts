import { observable, observableRef } from "mobx";
import { refreshDashboardInfo } from "../../../console/account/dashboard";
import { tellError, orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { navService } from "../../../console/navigation/nav_service";
import { decode } from "../../../core/routing/match_path";
import { ScreenController } from "../../../console/screen";
import { accountStore } from "../../../core/account/account_store";
import { isLtiSession } from "../../../core/account/lti_launch";
import { flagStore } from "../../../core/flags/flag_store";
import { APPROVAL_STATUS } from "../../../core/records/enums";
import type { ItemRecord } from "../../../core/records/item";
import { queryPreservingHistory } from "../../../core/routing/history";
import { flash, ask, withSpinner } from "../../../design/dialogs/ask";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { say } from "../../../design/text/say";
import { authorOf, awaitsName } from "../../unfinished/author";
import { finishVoices } from "../../unfinished/finish_voices";
import type { UnfinishedPost } from "../../unfinished/unfinished_post";
import { unfinishedPosts } from "../../unfinished/unfinished_posts";
import { showFirst } from "../../feeds/new_post";
import { studentAtWork } from "../../feeds/questions";
import { sendPost } from "../../upload/send_post";
import { LOSE_CHANGES, type PostAttributes, type PostUpload } from "../post_attributes";
import { PostMaker } from "../post_maker";

const FLASH_MS = 3000;
/** The service counts a new post a little later. */
const STUDENT_LIST_MS = 1000;

/** What the pages share on which posts are made, changed and copied: the post itself, and its way to the service. */
export abstract class PostPageController extends ScreenController {
  /** None while the page loads. */
  @observableRef accessor maker: PostMaker | null = null;
  /** For those who came from a learning platform, and go back there. */
  @observable accessor ltiResult: "done" | "draft" | null = null;
  /** What somebody has begun earlier, and goes on with here. */
  protected unfinished: UnfinishedPost | undefined;
  #quietUntil = 0;

  /** Stands above the page while it loads. */
  readonly loadingTitle: string = "Edit Item";
  protected abstract readonly spinnerText: string;
  /** What has arrived is new in the journal, and the students' numbers change with it. */
  protected abstract addsPost(item: ItemRecord): boolean;

  override start(): void {
    void this.#start();
  }

  async #start(): Promise<void> {
    if (awaitsName()) {
      navService.goToAccountHome().replace();
      return;
    }
    const { itemId, promptId } = this.route.params;
    const unfinished = unfinishedPosts.getRecoveredData(itemId);
    if (unfinished) {
      this.unfinished = await finishVoices(unfinished);
    } else {
      const classId = this.#screenThatAsked() ?? this.route.params.classId;
      const place = { author: authorOf(this.studentId), classId, itemId, promptId };
      if (await unfinishedPosts.offerAt(place, this.signal)) return;
    }
    if (!this.signal.aborted) this.open();
  }

  /** Nothing older is to be finished first. */
  protected abstract open(): void;

  protected get studentId(): string | undefined {
    return studentAtWork(this.route.params);
  }

  protected make(
    attributes: Omit<
      PostAttributes,
      "unfinished" | "madeFor" | "closeScreenFn" | "uploadItemFn" | "arrivedFn"
    >,
  ): void {
    const maker = new PostMaker({
      ...attributes,
      unfinished: this.unfinished,
      // What goes into a message has nothing to do with the posts of a class.
      madeFor: this.#screenThatAsked(),
      closeScreenFn: (skipQuestion) => void this.close(skipQuestion),
      uploadItemFn: (upload) => this.#upload(upload),
      arrivedFn: (item, isDraft) => this.goOn(item, isDraft),
    });
    this.maker = maker;
    maker.start();
    this.onLeave(() => maker.post.dispose());
  }

  abstract close(skipQuestion?: boolean): Promise<void> | void;

  /** Told on the screen to which one returns: going back closes what stands over this one. */
  protected tellAfterwards(error: unknown): void {
    const tell = () => void tellError(error);
    // There one only leaves with the window.
    if (isLtiSession()) tell();
    else this.onLeave(tell);
  }

  /** Of changes that somebody doesn't want nothing is kept. False when they stay. */
  protected async giveUp(skipQuestion: boolean): Promise<boolean> {
    const { maker } = this;
    // They wait for their author, or have gone already.
    if (maker?.post.isReleased) return true;
    const question = { message: LOSE_CHANGES };
    if (!skipQuestion && !(await (maker ? maker.mayDelete(question) : ask(question)))) return false;
    await maker?.keeper.end();
    return true;
  }

  async #upload(upload: PostUpload): ReturnType<PostAttributes["uploadItemFn"]> {
    const message = upload.params.is_draft ? "Saving..." : this.spinnerText;
    await this.#waitForTurn(message);
    const item = await sendPost(upload, message);
    // Their teacher has moved them while they worked, and the post went along: the page has to know their new class.
    const isMoved = typeof item === "object" && item.class_id !== this.maker?.post.classId;
    if (isMoved) await refreshDashboardInfo();
    return item;
  }

  /** Learning platforms count every upload, so a second press soon after the first has to wait. */
  async #waitForTurn(message: string): Promise<void> {
    const wait = isLtiSession() ? flagStore.number("item-upload-debounce-interval", 0) : 0;
    const isTooSoon = performance.now() < this.#quietUntil;
    this.#quietUntil = performance.now() + wait;
    if (isTooSoon) await withSpinner(message, new Promise((resolve) => setTimeout(resolve, wait)));
  }

  /** The post has arrived. */
  protected goOn(item: ItemRecord, isDraft: boolean): void {
    const addsPost = this.addsPost(item);
    if (this.returnToMessage(addsPost ? item.item_id : undefined)) return;
    if (addsPost) showFirst(item.item_id);
    if (addsPost && item.class_id) reloadStudentList(item.class_id);
    const isShown = isShownHere(item);
    if (!isShown) flashArrival(item);
    say(outcome(item, addsPost && !isDraft));
    if (isLtiSession()) this.ltiResult = isDraft ? "draft" : "done";
    else if (!item.class_id) navService.goToAccountHome();
    // The child's own journal may be empty as yet.
    else if (!isShown) navService.goToClassFeedForItem({ item_id: item.item_id, class_id: item.class_id });
    else navService.goToClassFeedForItem({ ...item, class_id: item.class_id });
  }

  /**
   * Where somebody is writing a message that the post was to join, with the new one or without. False when it was made
   * for its own sake. Back doesn't lead to the editor again.
   */
  protected returnToMessage(itemId?: string): boolean {
    const pathname = this.#screenThatAsked();
    if (!pathname) return false;
    const search = new URLSearchParams({ attachingItem: "true", ...(itemId && { itemId }) }).toString();
    queryPreservingHistory.replace({ pathname, search });
    return true;
  }

  /** Only of our own page, whatever the address says. */
  #screenThatAsked(): string | undefined {
    const { brevolinref } = this.route.params;
    if (!brevolinref || !URL.canParse(decode(brevolinref), window.location.origin)) return undefined;
    const { origin, pathname } = new URL(decode(brevolinref), window.location.origin);
    return origin === window.location.origin ? pathname : undefined;
  }

  /** Only a window that a script has opened can be closed by one. Where that fails the page stays as it is. */
  readonly closeWindow = (): void => {
    window.open("", "_self");
    window.close();
  };
}

/** A device that a class shares shows approved posts at most, and in some classes none. */
function isShownHere({ class_id = "", approval_status }: ItemRecord): boolean {
  if (!accountStore.isClassCodeSharedStudent()) return true;
  return approval_status === APPROVAL_STATUS.APPROVED && accountStore.isApprovedWorkVisibleToClass(class_id);
}

function flashArrival({ approval_status }: ItemRecord): void {
  const waits = approval_status === APPROVAL_STATUS.TO_BE_REVIEWED;
  const words = waits ? "Post Added!\nYour teacher will look at it first." : "Post Added!";
  void flash(words, FLASH_MS, IMAGE_PATHS.item_uploaded);
}

/** What the journal then shows. */
function outcome({ approval_status }: ItemRecord, isPosted: boolean): string {
  if (!isPosted) return "Saved";
  return approval_status === APPROVAL_STATUS.TO_BE_REVIEWED
    ? "Posted. Waiting for Teacher Approval"
    : "Posted";
}

function reloadStudentList(classId: string): void {
  setTimeout(() => {
    void orTell(classDataManager.getStudentsFilterInfo(classId, false, { fresh: true }));
  }, STUDENT_LIST_MS);
}
