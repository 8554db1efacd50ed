import { observable, observableRef, runInAction } from "mobx";
import { openPromptViewModal } from "../../activities";
import { accountService } from "../../console/account/account_service";
import { tellError } from "../../console/alerts/or_tell";
import { classDataManager, type CachedClass } from "../../console/data/class_data_manager";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { browserExtensionService } from "../../console/navigation/browser_extension_service";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { appConfig, updateAppConfig } from "../../console/start/app_config";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import type { SkillAssessment } from "../../core/records/item";
import type { StudentGroup } from "../../core/records/school";
import type { NavBarButton } from "../../creative_tools";
import { ask, tell } from "../../design/dialogs/ask";
import { tellFailure } from "../../design/dialogs/tell_failure";
import type { AutosaveContext } from "../autosave/autosave_record";
import { autosaveService } from "../autosave/autosave_service";
import { unfinishedPosts } from "../autosave/unfinished_posts";
import { newItemEditorData, type ItemEditorData } from "../records/item_editor_data";
import { isInClassCodeGrades } from "../records/item_helpers";
import { packPost } from "../upload/pack_post";
import { getUploadParams, isForStudent, type FinishedPost } from "../upload/upload_fields";
import { CreateSteps } from "./create_steps";
import { EditSteps } from "./edit_steps";
import { EditorBridge } from "./editor_bridge";
import type { PostSituation } from "./next_step";
import type { PostAttributes } from "./post_attributes";
import { getTitle, getWindowTitle } from "./titles";

export type PostStep =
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

const NEVER_AUTOSAVED: (string | undefined)[] = ["prompt", "message", "announcement", "brevolin_message"];

/**
 * One post on its way, from the choice of its kind until the service has it: its steps, its content, the files that go up
 * meanwhile and the copy that this browser keeps. The screen around it lives as long as this does.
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
  @observable accessor itemIsFileUpload = false;
  /** The zip is being made or sent. */
  @observable accessor isPosting = false;
  @observableRef accessor itemData: ItemEditorData;
  readonly taggedStudents = observable.set<string>();
  folderTags: readonly string[] | undefined;
  checkedSkillIds: readonly SkillAssessment[] | undefined;

  readonly editor: EditorBridge;
  readonly creation: CreateSteps;
  readonly finishing: EditSteps;
  isDisposed = false;
  isReleased = false;
  readonly #cleanups: (() => void)[] = [];
  #endLeaveGuard = () => {};
  #isAsking = false;

  constructor(readonly attributes: PostAttributes) {
    this.classId = attributes.classId;
    this.itemData = hold(attributes.originalItem ?? this.#newItem());
    this.originalItemType = this.currentItemType = attributes.originalItem?.primary_item_type;
    this.editor = new EditorBridge(this);
    this.creation = new CreateSteps(this);
    this.finishing = new EditSteps(this);
  }

  /** The name lasts, so that the service knows the post when it comes a second time. */
  #newItem(): ItemEditorData {
    return { ...newItemEditorData(), item_id: crypto.randomUUID() };
  }

  start(): void {
    assetUploader.refresh();
    assetUploader.classId = this.classId;
    assetUploader.deferAssetUploads = this.isFromExtension && !this.classId;
    // The editor fills the window.
    const { showHeader } = appConfig;
    updateAppConfig({ disableBackGesture: true, showHeader: false });
    browserExtensionService.registerDrawingContentListener();
    const { path } = router.location;
    this.#endLeaveGuard = router.location.addLeaveGuard((next) => this.#mayLeave(next.path, path));
    this.#cleanups.push(
      () => this.#endLeaveGuard(),
      () => updateAppConfig({ disableBackGesture: false, showHeader }),
      () => browserExtensionService.deregisterDrawingContentListener(),
      () => assetUploader.clearFileUploadMap(),
    );
    void (this.attributes.originalItem ? this.finishing : this.creation).start();
  }

  dispose(): void {
    this.isDisposed = true;
    for (const cleanup of this.#cleanups.splice(0)) cleanup();
  }

  onDispose(cleanup: () => void): void {
    this.#cleanups.push(cleanup);
  }

  /* The post and its class */

  get isNew(): boolean {
    return this.attributes.itemUploadType === "new";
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
    const canHaveDrafts = !attachmentTargetType && !isTryItMode && !accountService.isClassCodeSharedStudent();
    return canHaveDrafts ? hiddenNavBarButtons : [...hiddenNavBarButtons, "saveDraft"];
  }

  get situation(): PostSituation {
    const { itemUploadType, promptObj, isAttachment, attachmentTargetType, isTryItMode } = this.attributes;
    return {
      itemUploadType,
      originalItemType: this.originalItemType,
      hasClass: this.hasClass,
      isStudent: accountService.currentRole === "student",
      isInstructor: accountService.isInstructor(),
      isSharedDevice: accountService.isClassCodeSharedStudent(),
      isForStudent: isForStudent(this.#finished()),
      hasPrompt: promptObj !== undefined,
      isTryIt: isTryItMode,
      isAttachment: Boolean(isAttachment || attachmentTargetType),
      folderSelectionMode: this.classInfo.folder_selection_mode,
    };
  }

  get hasClass(): boolean {
    return Boolean(this.classId) && accountService.currentRole !== "parent";
  }

  /** What the activity asks for. While somebody records, nothing in it can be pressed. */
  readonly viewInstructions = (): void => {
    const { promptObj } = this.attributes;
    const disableClickEvent = this.modalState === "edit_audio";
    if (promptObj) openPromptViewModal({ promptObj, disableClickEvent });
  };

  /** False when the class didn't come. Whoever waits for it has been told, and may try again. */
  async loadClass(): Promise<boolean> {
    if (!this.hasClass || this.classInfo.class_id === this.classId) return true;
    try {
      const counts = this.isNew && accountService.isInstructor();
      const { classInfo, itemCount } = counts
        ? await classDataManager.asyncClassInfoWithItemCount(this.classId!)
        : { classInfo: await classDataManager.asyncClassInfo(this.classId!), itemCount: 1 };
      runInAction(() => Object.assign(this, { classInfo, firstItem: itemCount < 1 }));
      return true;
    } catch (error) {
      void tellError(error);
      return false;
    }
  }

  /* Steps */

  enter(step: PostStep): void {
    runInAction(() => (this.modalState = step));
    const windowTitle = getWindowTitle(this);
    if (windowTitle) navService.updateWindowTitle(windowTitle);
    if (!this.isNew) return;
    const { originalItemType, itemIsFileUpload, firstItem } = this;
    this.attributes.trackEventFn?.({ modalState: step, originalItemType, itemIsFileUpload, firstItem });
  }

  /** The check button. */
  async next(): Promise<void> {
    if (this.isPosting || this.isDisposed) return;
    await (this.isCreating ? this.creation : this.finishing).next();
  }

  /** The back or exit button. What would be lost is asked for, unless the editor has done that. */
  async back(skipQuestion = false): Promise<void> {
    if (this.isPosting || this.isDisposed) return;
    await (this.isCreating ? this.creation : this.finishing).back(skipQuestion);
  }

  /** Back to the choice of a kind. */
  async startOver(skipQuestion: boolean): Promise<void> {
    const title = "Are you sure you want to start over?";
    if (!skipQuestion && !(await ask({ title, ok: "Delete and Start Over", tone: "DANGER" }))) return;
    // One answers on top of the template, or not at all.
    if (this.attributes.originalItem) {
      this.release();
      this.attributes.closeScreenFn(true);
      return;
    }
    this.editor.close();
    await this.removeAutosave();
    assetUploader.clearFileUploadMap();
    runInAction(() => {
      this.itemData = hold(this.#newItem());
      this.originalItemType = this.currentItemType = undefined;
      this.itemIsFileUpload = false;
      this.taggedStudents.clear();
      this.folderTags = this.checkedSkillIds = undefined;
      this.creation.reset();
    });
    this.enter("choose_type");
  }

  /** It didn't come, or broke down: one can choose again, and is offered what one had drawn. */
  async editorFailed(): Promise<void> {
    this.editor.close();
    if (this.isNew) runInAction(() => (this.itemData = hold(this.#newItem())));
    this.enter(this.isNew ? "choose_type" : "loading_item");
    await Promise.all([autosaveService.saveNow(), tellFailure()]);
    unfinishedPosts.checkForAutosave();
    if (this.isNew || (await unfinishedPosts.checkIfRecoveryOffered())) return;
    // For a stored post there is nothing else to choose.
    if (!this.isDisposed) this.attributes.closeScreenFn(true);
  }

  /** Somebody has decided to leave, or the post has arrived: nothing here needs to be kept any more. */
  release(): void {
    this.isReleased = true;
    this.#endLeaveGuard();
  }

  /**
   * On a way out through the browser one finds the question that the buttons ask. Only a session that has ended by itself
   * leads to the sign-out from here, and can't wait.
   */
  #mayLeave(nextPath: string, ownPath: string): boolean {
    if (!this.hasUnsavedWork) return true;
    if (/^\/(logout|login)(\/|$)/.test(nextPath)) {
      void autosaveService.saveNow();
      if (accountService.personId) unfinishedPosts.spare(accountService.personId);
      return true;
    }
    // The same path: the page is being closed, and the browser itself asks. Whoever presses on has one question before
    // them, not many.
    if (nextPath !== ownPath && !this.#isAsking) {
      this.#isAsking = true;
      void this.back().finally(() => (this.#isAsking = false));
    }
    return false;
  }

  /** Leaving would lose something. */
  get hasUnsavedWork(): boolean {
    const { originalItem, ignoreUnsavedChanges } = this.attributes;
    if (ignoreUnsavedChanges || [null, "choose_type", "loading_item"].includes(this.modalState)) return false;
    if (this.isNew && !this.isCreating) return true;
    const { text = "", audio = null } = originalItem ?? {};
    return (
      !this.editor.isDrawingStateEmpty() ||
      // The editor may have handed it over to a later step.
      this.itemData.reactCanvasItemUploadData !== undefined ||
      this.itemData.text !== text ||
      this.itemData.audio !== audio ||
      this.creation.photos.images.length > 0
    );
  }

  /* Posting */

  /** Resolves when the post has arrived, or is back on the step from which it was sent. */
  async post(): Promise<void> {
    if (this.isPosting) return;
    const from = this.modalState!;
    runInAction(() => (this.isPosting = true));
    if (from === "edit_item") this.enter("uploading_item");
    try {
      const post = this.#finished();
      const zipFile = await packPost(post, this.finishing.editActions);
      const hasArrived = await new Promise<boolean>((resolve) => {
        this.attributes.uploadItemFn({
          zipFile,
          params: getUploadParams(post),
          onUploadSuccess: () => {
            this.release();
            assetUploader.clearFileUploadMap();
            void this.removeAutosave();
            this.#countAnswer();
            resolve(true);
          },
          onUploadFail: () => resolve(false),
        });
      });
      if (!hasArrived) this.#returnTo(from);
    } catch (error) {
      loggingService.error("A post could not be packed", { error });
      void tell({ title: "Your post could not be sent.", message: "It is still here. Please try again." });
      this.#returnTo(from);
    } finally {
      runInAction(() => (this.isPosting = false));
    }
  }

  /** One activity less waits for the student, unless they had begun or answered it before. */
  #countAnswer(): void {
    const { promptObj } = this.attributes;
    const { personId, currentRole } = accountService;
    if (!promptObj || !this.classId || currentRole !== "student" || !personId) return;
    const hasAnswered = promptObj.respondents?.objects.some(({ person_id }) => person_id === personId);
    if (hasAnswered || promptObj.draft_response_item_ids?.length) return;
    badgeCountsService.updateBadgeCount(-1, this.classId);
  }

  #returnTo(step: PostStep): void {
    if (this.modalState !== step) this.enter(step);
  }

  #finished(): FinishedPost {
    const { itemData, classId, folderTags, checkedSkillIds } = this;
    return {
      ...this.attributes,
      ...{ itemData, classId, folderTags, checkedSkillIds },
      taggedStudents: [...this.taggedStudents],
      poster: { currentRole: accountService.currentRole, personId: accountService.personId },
    };
  }

  /* Unfinished work */

  get canAutosave(): boolean {
    const { attachmentTargetType, promptObj, currentUserId, isTryItMode } = this.attributes;
    if (isTryItMode || NEVER_AUTOSAVED.includes(attachmentTargetType)) return false;
    const isForSomebody = promptObj ?? (this.isNew ? undefined : currentUserId);
    return !(accountService.isClassCodeSharedStudent() && isForSomebody);
  }

  get autosaveContext(): AutosaveContext {
    const { currentUserId, promptObj } = this.attributes;
    const { item_id, version, edit_id } = this.itemData;
    return {
      personId: accountService.personId ?? "",
      taggedPersonId: currentUserId,
      classId: this.classId ?? "",
      promptId: promptObj?.prompt_id,
      promptTemplateItemId: promptObj?.template_item_id ?? undefined,
      ...(this.isNew ? { newItemId: item_id } : { itemId: item_id, itemVersion: version, editId: edit_id }),
    };
  }

  autosaveNote(): void {
    if (!this.canAutosave) return;
    const { text, audio, audioTime } = this.itemData;
    autosaveService.saveNote(
      this.autosaveContext,
      { text, audio, audioTime },
      this.attributes.itemUploadType,
    );
  }

  async removeAutosave(): Promise<void> {
    if (!this.canAutosave) return;
    await autosaveService.remove(accountService.personId ?? "", this.classId);
  }
}

/** Its fields are followed; the drawings, files and records in them stay what they are. */
function hold(item: ItemEditorData): ItemEditorData {
  return observable({ ...item }, {}, { deep: false });
}
