import { action, observable, observableRef, runInAction } from "mobx";
import { questionStore } from "../../canvas";
import { tellError } from "../../console/alerts/or_tell";
import { classDataManager, type CachedClass } from "../../console/data/class_data_manager";
import { locationService } from "../../console/data/location_service";
import { features } from "../../console/features";
import { nameWindow } from "../../console/frame/window_title";
import { browserExtensionService } from "../../console/navigation/browser_extension_service";
import type { NextPlace } from "../../console/router/console_location";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { convertFileToAssetData, readFileAsDataUrl } from "../../core/assets/asset_data";
import { assetUploader } from "../../core/assets/asset_uploader";
import type { CompositeImageMap } from "../../core/records/item";
import type { StudentGroup } from "../../core/records/school";
import type { CompositeImageEntry, EditedItem, ItemUploadData, NavBarButton } from "../../creative_tools";
import { ask } from "../../design/dialogs/ask";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { tellFailure } from "../../design/dialogs/tell_failure";
import type { UnfinishedPost } from "../unfinished/unfinished_post";
import { unfinishedPosts } from "../unfinished/unfinished_posts";
import { newItemEditorData, type ItemEditorData, type ItemUploadType } from "../records/item_editor_data";
import { isInClassCodeGrades } from "../records/item_helpers";
import { readLocalFile } from "../upload/missing_media";
import { isForStudent } from "../upload/upload_fields";
import { ChosenPhotos } from "./add_files/chosen_photos";
import { CreateSteps } from "./create_steps";
import { EditSteps } from "./edit_steps";
import { EditorBridge, type EditorContent } from "./editor_bridge";
import { PostKeeper } from "./post_keeper";
import type { PostSituation } from "./next_step";
import type { PostAttributes } from "./post_attributes";
import { poster, PostSender } from "./post_sender";
import { getTitle, getWindowTitle } from "./titles";
import { validateItem } from "./validate_item";

type PostStep =
  | "choose_type"
  | "create_item"
  | "uploading_file"
  | "loading_item"
  | "edit_item"
  | "edit_text"
  | "edit_drawing"
  | "edit_audio"
  | "tag_students"
  | "tag_folders"
  | "uploading_item";

/**
 * One post on its way, until the service has it: its step, its content and its class. What happens in the steps, the editor,
 * its keeping in this browser and the sending are parts of their own. The screen around it lives as long as this does.
 */
export class PostMaker {
  @observable accessor modalState: PostStep | null = null;
  /** What was chosen, and what that has become. */
  @observable accessor originalItemType: string | undefined;
  @observable accessor currentItemType: string | undefined;
  @observable accessor classId: string | undefined;
  /** Empty until it has come, and for posts without a class. */
  @observableRef accessor classInfo: Partial<CachedClass> = {};
  /** The class has no post yet. */
  @observable accessor firstItem = false;
  @observableRef accessor studentGroups: readonly StudentGroup[] = [];
  /** To be read; `change` writes it. */
  @observableRef accessor itemData: ItemEditorData;
  readonly taggedStudents = observable.set<string>();

  readonly photos = new ChosenPhotos();
  readonly editor = new EditorBridge();
  readonly keeper: PostKeeper;
  readonly sender = new PostSender(this);
  readonly finishing = new EditSteps(this);
  readonly creation = new CreateSteps(this, this.finishing);

  @observable accessor itemUploadType: ItemUploadType;
  /** Somebody has deleted the post while it was changed. */
  isStoredPostDeleted: boolean;
  isDisposed = false;
  isReleased = false;
  #isAsking = false;
  readonly #cleanups: (() => void)[] = [];

  constructor(readonly attributes: PostAttributes) {
    this.itemUploadType = attributes.itemUploadType;
    this.classId = attributes.classId;
    const { originalItem = newItem(), unfinished } = attributes;
    this.isStoredPostDeleted = unfinished?.isPostDeleted ?? false;
    this.itemData = hold({ ...originalItem, ...(unfinished && restored(originalItem, unfinished)) });
    this.originalItemType = this.currentItemType = attributes.originalItem?.primary_item_type;
    this.keeper = new PostKeeper(this);
  }

  start(): void {
    assetUploader.refresh();
    assetUploader.classId = this.classId;
    assetUploader.deferAssetUploads = this.isFromExtension && !this.classId;
    uploadKeptFiles(this.attributes.unfinished);
    browserExtensionService.registerDrawingContentListener();
    this.keeper.follow();
    this.onDispose(
      router.location.addLeaveGuard((next) => this.#mayLeave(next)),
      () => nameWindow(),
      () => browserExtensionService.deregisterDrawingContentListener(),
      () => assetUploader.clearFileUploadMap(),
    );
    void (this.attributes.originalItem ? this.finishing : this.creation).start();
  }

  dispose(): void {
    this.isDisposed = true;
    for (const cleanup of this.#cleanups.splice(0)) cleanup();
  }

  onDispose(...cleanups: (() => void)[]): void {
    this.#cleanups.push(...cleanups);
  }

  /* The post and its class */

  readonly change = action((fields: Partial<ItemEditorData>): void => {
    Object.assign(this.itemData, fields);
  });

  get isNew(): boolean {
    return this.itemUploadType === "new";
  }

  /** Before the first Done of a new post. */
  get isCreating(): boolean {
    return ["choose_type", "create_item", "uploading_file"].includes(this.modalState ?? "choose_type");
  }

  /** A screenshot was taken elsewhere, and became a post without a class. */
  get isFromExtension(): boolean {
    return router.current?.params.drawingContentToken !== undefined;
  }

  get usesKidNoteFont(): boolean {
    return isInClassCodeGrades(this.classInfo.grade_level);
  }

  get title(): string {
    return getTitle(this);
  }

  get hiddenNavBarButtons(): readonly NavBarButton[] {
    const { hiddenNavBarButtons = [], attachmentTargetType, isTryItMode } = this.attributes;
    const canHaveDrafts = !attachmentTargetType && !isTryItMode && !accountStore.isClassCodeSharedStudent();
    return canHaveDrafts ? hiddenNavBarButtons : [...hiddenNavBarButtons, "saveDraft"];
  }

  get situation(): PostSituation {
    const { promptObj, isAttachment, attachmentTargetType, isTryItMode } = this.attributes;
    return {
      itemUploadType: this.itemUploadType,
      originalItemType: this.originalItemType,
      hasClass: this.hasClass,
      isStudent: accountStore.currentRole === "student",
      isInstructor: accountStore.isInstructor(),
      isSharedDevice: accountStore.isClassCodeSharedStudent(),
      isForStudent: isForStudent({ ...this.attributes, poster: poster() }),
      hasActivity: promptObj !== undefined,
      isTryIt: isTryItMode,
      isAttachment: Boolean(isAttachment || attachmentTargetType),
      folderSelectionMode: this.classInfo.folder_selection_mode,
    };
  }

  get hasClass(): boolean {
    return Boolean(this.classId) && accountStore.currentRole !== "parent";
  }

  /** What the activity asks for. While somebody records, nothing in it can be pressed. */
  readonly viewInstructions = (): void => {
    const { promptObj } = this.attributes;
    const disableClickEvent = this.modalState === "edit_audio";
    if (promptObj) features.openActivityViewModal({ promptObj, disableClickEvent });
  };

  /** False when the class didn't come. Whoever waits for it has been told, and may try again. */
  async loadClass(): Promise<boolean> {
    if (!this.hasClass || this.classInfo.class_id === this.classId) return true;
    try {
      const counts = this.isNew && accountStore.isInstructor();
      const { classInfo, itemCount } = counts
        ? await classDataManager.loadWithItemCount(this.classId!)
        : { classInfo: await classDataManager.load(this.classId!), itemCount: 1 };
      runInAction(() => Object.assign(this, { classInfo, firstItem: itemCount < 1 }));
      return true;
    } catch (error) {
      void tellError(error);
      return false;
    }
  }

  /* Steps */

  enter(step: PostStep): void {
    const isAnother = step !== this.modalState;
    runInAction(() => (this.modalState = step));
    const windowTitle = getWindowTitle(this);
    if (windowTitle) nameWindow(windowTitle);
    if (isAnother) this.track(step);
  }

  /** Reports count how far people come with a new post. */
  track(step: PostStep): void {
    const { originalItemType, firstItem } = this;
    if (this.isNew) this.attributes.trackEventFn?.({ modalState: step, originalItemType, firstItem });
  }

  /** The check button. */
  async next(): Promise<void> {
    if (this.sender.isBusy || this.isDisposed) return;
    await (this.isCreating ? this.creation : this.finishing).next();
  }

  /** The back or exit button. What would be lost is asked for, unless the editor has done that. */
  async back(skipQuestion = false): Promise<void> {
    if (this.sender.isBusy || this.isDisposed) return;
    await (this.isCreating ? this.creation : this.finishing).back(skipQuestion);
  }

  /** Back to the choice of a kind. */
  async startOver(skipQuestion: boolean): Promise<void> {
    const title = "Are you sure you want to start over?";
    if (!skipQuestion && !(await ask({ title, ok: "Delete and Start Over", tone: "DANGER" }))) return;
    await this.keeper.remove();
    this.sender.takeBack();
    // One answers on top of the template, or not at all.
    if (this.attributes.originalItem) {
      this.release();
      this.attributes.closeScreenFn(true);
      return;
    }
    this.editor.close();
    assetUploader.clearFileUploadMap();
    this.#emptyItem();
    runInAction(() => {
      this.originalItemType = this.currentItemType = undefined;
      this.taggedStudents.clear();
      Object.assign(this.finishing.ticks, { folders: [], skills: [] });
      this.photos.clear();
    });
    this.enter("choose_type");
  }

  /** The stored post was deleted meanwhile: what is here becomes one of its own, and goes up whole. */
  async becomeNewPost(): Promise<void> {
    const { audio } = this.itemData;
    const voice = audio && (await readLocalFile(audio));
    this.isStoredPostDeleted = true;
    await this.keeper.moveAfter(() => {
      runInAction(() => (this.itemUploadType = "new"));
      this.change({
        item_id: crypto.randomUUID(),
        version: undefined,
        edit_id: crypto.randomUUID(),
        audio_file_url: undefined,
      });
    });
    if (voice) this.change({ audio: await readFileAsDataUrl(voice) });
    this.editor.becomeNew({ ...this.itemData } as EditedItem);
  }

  /** What was drawn or written is to be forgotten. */
  #emptyItem(): void {
    runInAction(() => (this.itemData = hold(newItem())));
  }

  /** Somebody has decided to leave, or the post has arrived: nothing here needs to be kept any more. */
  release(): void {
    this.isReleased = true;
  }

  /** Leaving would lose something. */
  get hasUnsavedWork(): boolean {
    const { originalItem, ignoreUnsavedChanges } = this.attributes;
    if (this.isReleased || ignoreUnsavedChanges) return false;
    if ([null, "choose_type", "loading_item"].includes(this.modalState)) return false;
    const { text = "", audio = null } = originalItem ?? {};
    return (
      !this.editor.isDrawingStateEmpty() ||
      // The editor may have handed it over to a later step.
      this.itemData.canvasUpload !== undefined ||
      this.itemData.text !== text ||
      this.itemData.audio !== audio ||
      this.finishing.voice.hasSound ||
      this.photos.images.length > 0
    );
  }

  /** Takes over the pages of the editor. */
  readonly keepDrawing = ({ canvasItemData, canvasCachedDrawingState }: ItemUploadData): void => {
    const urls: Record<string, Partial<CompositeImageEntry>> = {};
    const maps: Record<string, CompositeImageMap> = {};
    for (const [pageId, page] of Object.entries(canvasItemData!.pages)) {
      if (page.action === "keep") continue;
      urls[pageId] = { url: page.compositeImageDataUrl, width: page.width, height: page.height };
      maps[pageId] = page.compositeImageMap;
    }
    this.change({
      canvasUpload: canvasItemData,
      keptState: canvasCachedDrawingState,
      keptPictures: urls as Record<string, CompositeImageEntry>,
      keptPictureMaps: maps,
      questions: questionStore.getAllQuestions(),
      question_responses: questionStore.getAllResponses(),
    });
  };

  /* The editor */

  /** Also brings it back as it was left, with all that undo knows. */
  openEditor(content: EditorContent = {}): void {
    const { attributes, itemData, classId, classInfo } = this;
    this.editor.show({
      ...content,
      keptState: itemData.keptState,
      keptPictures: itemData.keptPictures,
      keptPictureMaps: itemData.keptPictureMaps,
      editedItem: attributes.originalItem ? ({ ...itemData } as EditedItem) : null,
      onExit: (_event, skipQuestion) => void this.back(skipQuestion),
      onDone: () => this.finishing.finishDrawing(false),
      onSaveDraft: () => this.finishing.finishDrawing(true),
      onViewInstructions: this.viewInstructions,
      validateItem: () => validateItem(this),
      updateWindowTitle: (title) => nameWindow(title),
      autosaveDrawing: this.keeper.saveDrawing,
      isChange: this.itemUploadType === "edit",
      discussion: this.isNew ? undefined : attributes.discussion,
      classId,
      isGoogleBlockedCountry: locationService.isCountryAGoogleBlockedCountries(),
      promptObj: attributes.promptObj,
      attachmentTargetType: attributes.attachmentTargetType,
      videoResolution: classInfo.video_settings === "hd" ? "hd" : "sd",
      hiddenNavBarButtons: this.hiddenNavBarButtons,
      creativeFlowType: this.isCreating ? attributes.createFlowType : attributes.creativeFlowType,
    });
  }

  /** It didn't come, or broke down: one can choose again, and is offered what one had drawn. */
  async editorFailed(): Promise<void> {
    this.editor.close();
    if (this.isNew) this.#emptyItem();
    this.enter(this.isNew ? "choose_type" : "loading_item");
    await Promise.all([this.keeper.saveNow(), tellFailure()]);
    unfinishedPosts.offer();
    if (this.isNew || (await unfinishedPosts.isAnswered())) return;
    // For a stored post there is nothing else to choose.
    if (!this.isDisposed) this.attributes.closeScreenFn(true);
  }

  /**
   * On a way out through the browser one finds the question that the buttons ask. Only a session that has ended by itself
   * leads to the sign-out from here, and can't wait.
   */
  #mayLeave({ path, isClosing }: NextPlace): boolean {
    if (!this.hasUnsavedWork) return true;
    if (/^\/(logout|login)(\/|$)/.test(path)) return true;
    // Whoever presses on has one question before them, not many.
    if (!isClosing && !this.#isAsking) {
      this.#isAsking = true;
      // What was open over the editor belongs to what one leaves.
      dialogStack.leave();
      void this.back().finally(() => (this.#isAsking = false));
    }
    return false;
  }
}

/** The name lasts, so that the service knows the post when it comes a second time. */
const newItem = (): ItemEditorData => ({
  ...newItemEditorData(),
  item_id: crypto.randomUUID(),
  edit_id: crypto.randomUUID(),
});

/** Its fields are followed; the drawings, files and records in them stay what they are. */
function hold(item: ItemEditorData): ItemEditorData {
  return observable({ ...item }, {}, { deep: false });
}

/** What was interrupted goes on as the same post. Others may have changed a stored one since that work began. */
function restored(item: ItemEditorData, unfinished: UnfinishedPost): Partial<ItemEditorData> {
  return {
    wasInterrupted: true,
    item_id: unfinished.newItemId ?? item.item_id,
    version: unfinished.itemVersion ?? item.version,
    edit_id: unfinished.editId ?? item.edit_id,
    in_response_to_prompt_id: unfinished.promptId ?? item.in_response_to_prompt_id,
    ...(unfinished.type === "text" && unfinished.data),
    ...(unfinished.type === "canvas" && { attachment: unfinished.attachment }),
  };
}

/** What had not gone up when the page ended. */
function uploadKeptFiles(unfinished?: UnfinishedPost): void {
  if (unfinished?.type !== "canvas") return;
  for (const [assetUrl, file] of Object.entries(unfinished.data.files ?? {})) {
    void assetUploader.upload({ ...convertFileToAssetData(file), assetUrl });
  }
}
