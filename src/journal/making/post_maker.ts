import { runInAction } from "mobx";
import { features } from "../../console/features";
import { nameWindow } from "../../console/frame/window_title";
import { browserExtensionService } from "../../console/navigation/browser_extension_service";
import type { NextPlace } from "../../console/router/console_location";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { convertFileToAssetData } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { CreativeToolsHost } from "../../creative_tools";
import { ask, choose, tell, withSpinner } from "../../design/dialogs/ask";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { tellFailure } from "../../design/dialogs/tell_failure";
import type { UnfinishedPost } from "../unfinished/unfinished_post";
import { unfinishedPosts } from "../unfinished/unfinished_posts";
import { chooseMissingClass } from "./choose_class";
import { CreateSteps } from "./create_steps";
import { EditorBridge } from "./editor_bridge";
import { FinishingSteps } from "./finishing_steps";
import type { PostAttributes } from "./post_attributes";
import { PostInMaking } from "./post_in_making";
import { PostKeeper } from "./post_keeper";
import { PostSender } from "./post_sender";

/** A store that is full or broken may never answer. All of the work is still on the page then. */
const KEEPING_MS = 15_000;

/** The making of one post, with all its parts. It lives as long as the screen around it. */
export class PostMaker {
  readonly post: PostInMaking;
  readonly editor: EditorBridge;
  readonly keeper: PostKeeper;
  readonly finishing: FinishingSteps;
  readonly creation: CreateSteps;
  readonly sender: PostSender;
  readonly #leaving = new OneAtATime();

  constructor(attributes: PostAttributes) {
    this.post = new PostInMaking(attributes);
    this.editor = new EditorBridge(this.post);
    this.keeper = new PostKeeper(this.post, this.editor);
    this.sender = new PostSender(this.post, this.editor, this.keeper);
    this.finishing = new FinishingSteps(this.post, this.editor, this.sender);
    this.creation = new CreateSteps(this.post, this.editor, this.finishing);
  }

  start(): void {
    const { post } = this;
    const { originalItem, unfinished } = post.attributes;
    assetUploader.refresh();
    assetUploader.classId = post.classId;
    assetUploader.deferAssetUploads = post.lacksClass;
    uploadKeptFiles(unfinished);
    browserExtensionService.registerDrawingContentListener();
    this.keeper.follow();
    post.onDispose(
      router.location.addLeaveGuard((next) => this.#mayLeave(next)),
      () => nameWindow(),
      () => browserExtensionService.deregisterDrawingContentListener(),
      () => assetUploader.clearFileUploadMap(),
    );
    void (originalItem ? this.finishing : this.creation).start();
  }

  /** What the activity asks for. While somebody records, nothing in it can be pressed. */
  readonly viewInstructions = (): void => {
    const { activity } = this.post.attributes;
    const disableClickEvent = this.post.step === "edit_audio";
    if (activity) features.openActivityViewModal({ activity, disableClickEvent });
  };

  /** What people do in the editor. */
  readonly editorEvents: Partial<CreativeToolsHost> & Pick<CreativeToolsHost, "onExit"> = {
    onExit: (_event, skipQuestion) => void this.back(skipQuestion),
    onDone: () => this.finishing.finishDrawing(false),
    onSaveDraft: () => this.finishing.finishDrawing(true),
    onViewInstructions: this.viewInstructions,
    validateItem: () => chooseMissingClass(this.post),
    updateWindowTitle: nameWindow,
    autosaveDrawing: (work) => this.keeper.saveDrawing(work),
  };

  /** It didn't come, or broke down: one can choose again, and is offered what one had drawn. */
  async editorFailed(): Promise<void> {
    const { post } = this;
    this.editor.close();
    if (post.isNew) post.empty();
    post.enter(post.isNew ? "choose_type" : "loading_item");
    await Promise.all([this.keeper.saveNow(), tellFailure()]);
    unfinishedPosts.offer();
    if (post.isNew || (await unfinishedPosts.isAnswered())) return;
    // For a stored post there is nothing else to choose.
    if (!post.isDisposed) post.attributes.closeScreenFn(true);
  }

  /** The check button. */
  async next(): Promise<void> {
    const { post } = this;
    if (post.sending.isBusy || post.isDisposed) return;
    await (post.isCreating ? this.creation : this.finishing).next();
  }

  /* The way back */

  /** The back or exit button. What would be lost is asked for, unless the editor has done that. */
  async back(skipQuestion = false): Promise<void> {
    const { post } = this;
    if (post.sending.isBusy || post.isDisposed) return;
    switch (post.step) {
      case null:
      case "choose_type":
        post.attributes.closeScreenFn();
        break;
      case "create_item":
      case "uploading_file":
        if (!post.isFromExtension) await this.#startOver(skipQuestion || !this.hasUnsavedWork);
        else if (await this.mayDelete(EXIT)) await this.#throwAway();
        break;
      case "edit_drawing":
        if (!skipQuestion && !(await this.mayDelete(LOSS))) break;
        if (post.isNew) await this.#startOver(true);
        else await this.#throwAway();
        break;
      case "loading_item":
      case "edit_item":
      case "uploading_item":
        if (post.isNew) await this.#startOver(skipQuestion);
        else post.attributes.closeScreenFn();
        break;
      default:
        if (post.step === "edit_audio" && post.voice.hasSound && !(await this.mayDelete(LOSS))) break;
        await this.finishing.back();
    }
  }

  /** Back to the choice of a kind. */
  async #startOver(skipQuestion: boolean): Promise<void> {
    const { post } = this;
    if (!skipQuestion && !(await this.mayDelete(START_OVER))) return;
    this.sender.takeBack();
    // One answers on top of the template, or not at all.
    const { originalItem, activity } = post.attributes;
    if (originalItem || activity?.template_item_id) {
      await this.#throwAway();
      return;
    }
    await this.keeper.remove();
    this.editor.close();
    assetUploader.clearFileUploadMap();
    post.empty();
    runInAction(() => {
      post.itemType = undefined;
      post.canWait = false;
      post.taggedStudents.clear();
      Object.assign(post.ticks, { folders: [], skills: [] });
      post.photos.clear();
    });
    post.enter("choose_type");
  }

  /** Whoever has another child's work open can leave it for them, and anybody what couldn't be sent. */
  get canKeepForLater(): boolean {
    return mayBeOthers() || this.post.canWait;
  }

  /** The question before work is lost. */
  async mayDelete(question: LossQuestion): Promise<boolean> {
    if (!this.canKeepForLater) return ask(question);
    const { title, message, ok = "Delete" } = question;
    const answer = await choose(
      { title, message, isStacked: true, onEscape: "cancel" },
      {
        delete: { text: ok, tone: "DANGER" },
        // Small children press what is blue.
        keep: { text: "Keep for Later", tone: "CANCEL" },
        cancel: { text: "Cancel", tone: "CANCEL", autoFocus: true },
      },
    );
    if (answer === "keep") await this.keepForLater();
    return answer === "delete";
  }

  /** It is offered to each child who begins a post, or to the one whose name it has. */
  readonly keepForLater = async (): Promise<void> => {
    const { post } = this;
    this.editor.tellLatest();
    await post.sending.run(async () => {
      const patience = new Promise<false>((resolve) => setTimeout(() => resolve(false), KEEPING_MS));
      const isKept = await withSpinner("Saving...", Promise.race([this.keeper.keepAll(), patience]));
      if (post.isDisposed) return;
      if (!isKept) {
        void tell({ title: "This Can't Be Kept for Later", message: "It is still here. Please try again." });
        return;
      }
      post.release();
      post.attributes.closeScreenFn(true);
    });
  };

  async #throwAway(): Promise<void> {
    await this.keeper.end();
    this.post.attributes.closeScreenFn(true);
  }

  /** Leaving would lose something. */
  get hasUnsavedWork(): boolean {
    const { attributes, isReleased, step, itemData, voice, photos } = this.post;
    if (isReleased || attributes.ignoreUnsavedChanges) return false;
    if ([null, "choose_type", "loading_item"].includes(step)) return false;
    const { text = "", audio = null } = attributes.originalItem ?? {};
    return (
      !this.editor.isDrawingStateEmpty() ||
      // The editor may have handed it over to a later step.
      itemData.canvasUpload !== undefined ||
      itemData.text !== text ||
      itemData.audio !== audio ||
      voice.hasSound ||
      photos.images.length > 0
    );
  }

  /**
   * On a way out through the browser one finds the question that the buttons ask. Only a session that has ended by itself
   * leads to the sign-out from here, and can't wait.
   */
  #mayLeave({ path, isClosing }: NextPlace): boolean {
    if (!this.hasUnsavedWork || this.post.goesOnElsewhere) return true;
    if (/^\/(logout|login)(\/|$)/.test(path)) return true;
    // Whoever presses on has one question before them, not many.
    if (!isClosing) {
      void this.#leaving.run(() => {
        // What was open over the editor belongs to what one leaves.
        dialogStack.leave();
        return this.back();
      });
    }
    return false;
  }
}

type LossQuestion = Parameters<typeof ask>[0];

const START_OVER: LossQuestion = {
  title: "Are you sure you want to start over?",
  ok: "Delete and Start Over",
  tone: "DANGER",
};

const EXIT: LossQuestion = {
  message: "Are you sure you want to exit without saving?",
  ok: "Exit",
  tone: "DANGER",
};

const LOSS: LossQuestion = {
  title: "Delete unsaved changes?",
  message: "Are you sure you want to lose your changes?",
  ok: "X Delete",
  tone: "DANGER",
};

/** The child who has it open may have been called away, and somebody else taken their place. */
const mayBeOthers = () => accountStore.isClassCodeSharedStudent();

/** What had not gone up when the page ended. */
function uploadKeptFiles(unfinished?: UnfinishedPost): void {
  if (unfinished?.type !== "canvas") return;
  for (const [assetUrl, file] of Object.entries(unfinished.data.files ?? {})) {
    void assetUploader.upload({ ...convertFileToAssetData(file), assetUrl });
  }
}
