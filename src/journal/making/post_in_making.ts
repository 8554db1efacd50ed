import { observable, observableRef, runInAction } from "mobx";
import { openPromptViewModal } from "../../activities";
import { questionStore } from "../../canvas";
import { tellError } from "../../console/alerts/or_tell";
import { classDataManager, type CachedClass } from "../../console/data/class_data_manager";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { nameWindow } from "../../console/frame/window_title";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { assetUploader } from "../../core/assets/asset_uploader";
import { loggingService } from "../../core/logging/logging_service";
import type { CompositeImageMap, SkillAssessment } from "../../core/records/item";
import type { StudentGroup } from "../../core/records/school";
import { scriptOnDemand } from "../../core/utils/load_on_demand";
import type {
  CompositeImageEntry,
  CreativeToolsHost,
  ItemUploadData,
  NavBarButton,
} from "../../creative_tools";
import { ask, tell } from "../../design/dialogs/ask";
import type { AutosaveContext } from "../autosave/autosave_record";
import { autosaveService } from "../autosave/autosave_service";
import { newItemEditorData, type ItemEditorData } from "../records/item_editor_data";
import { isInClassCodeGrades } from "../records/item_helpers";
import type { EditActions } from "../upload/note_package";
import { getUploadParams, isForStudent, type FinishedPost } from "../upload/upload_fields";
import { ChosenPhotos } from "./add_files/chosen_photos";
import { EditorBridge, type EditorContent } from "./editor_bridge";
import type { PostSituation } from "./next_step";
import type { PostAttributes } from "./post_attributes";
import { getTitle, getWindowTitle } from "./titles";

const fetchPacking = scriptOnDemand(() => import("../upload/pack_post"));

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

const NEVER_AUTOSAVED: (string | undefined)[] = ["prompt", "message", "announcement", "brevolin_message"];

/**
 * One post on its way, until the service has it: its step, its content and class, the files that go up meanwhile and the
 * copy that this browser keeps. What happens in each step is for others to know.
 */
export abstract class PostInMaking {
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
  /** The zip is being made or sent. */
  @observable accessor isPosting = false;
  @observableRef accessor itemData: ItemEditorData;
  readonly taggedStudents = observable.set<string>();
  folderTags: readonly string[] | undefined;
  checkedSkillIds: readonly SkillAssessment[] | undefined;

  readonly photos = new ChosenPhotos();
  /** What the service shall do with the files of a stored post without pages. */
  editActions: EditActions = { rear_image_action: "keep", audio_action: "keep" };

  readonly editor = new EditorBridge();
  isDisposed = false;
  isReleased = false;
  readonly #cleanups: (() => void)[] = [];

  constructor(readonly attributes: PostAttributes) {
    this.classId = attributes.classId;
    this.itemData = hold(attributes.originalItem ?? newItem());
    this.originalItemType = this.currentItemType = attributes.originalItem?.primary_item_type;
  }

  /** What was drawn or written is to be forgotten. */
  protected emptyItem(): void {
    runInAction(() => (this.itemData = hold(newItem())));
  }

  dispose(): void {
    this.isDisposed = true;
    for (const cleanup of this.#cleanups.splice(0)) cleanup();
  }

  onDispose(...cleanups: (() => void)[]): void {
    this.#cleanups.push(...cleanups);
  }

  /** Also brings it back as it was left, with all that undo knows. */
  abstract openEditor(content?: EditorContent): void;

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
    const canHaveDrafts = !attachmentTargetType && !isTryItMode && !accountStore.isClassCodeSharedStudent();
    return canHaveDrafts ? hiddenNavBarButtons : [...hiddenNavBarButtons, "saveDraft"];
  }

  get situation(): PostSituation {
    const { itemUploadType, promptObj, isAttachment, attachmentTargetType, isTryItMode } = this.attributes;
    return {
      itemUploadType,
      originalItemType: this.originalItemType,
      hasClass: this.hasClass,
      isStudent: accountStore.currentRole === "student",
      isInstructor: accountStore.isInstructor(),
      isSharedDevice: accountStore.isClassCodeSharedStudent(),
      isForStudent: isForStudent(this.#finished()),
      hasPrompt: promptObj !== undefined,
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
    if (promptObj) openPromptViewModal({ promptObj, disableClickEvent });
  };

  /** False when the class didn't come. Whoever waits for it has been told, and may try again. */
  async loadClass(): Promise<boolean> {
    if (!this.hasClass || this.classInfo.class_id === this.classId) return true;
    try {
      const counts = this.isNew && accountStore.isInstructor();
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
    this.emptyItem();
    runInAction(() => {
      this.originalItemType = this.currentItemType = undefined;
      this.taggedStudents.clear();
      this.folderTags = this.checkedSkillIds = undefined;
      this.photos.clear();
    });
    this.enter("choose_type");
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
    if (this.isNew && !this.isCreating) return true;
    const { text = "", audio = null } = originalItem ?? {};
    return (
      !this.editor.isDrawingStateEmpty() ||
      // The editor may have handed it over to a later step.
      this.itemData.canvasUpload !== undefined ||
      this.itemData.text !== text ||
      this.itemData.audio !== audio ||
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
    runInAction(() =>
      Object.assign(this.itemData, {
        canvasUpload: canvasItemData,
        keptState: canvasCachedDrawingState,
        keptPictures: urls,
        keptPictureMaps: maps,
        questions: questionStore.getAllQuestions(),
        question_responses: questionStore.getAllResponses(),
      }),
    );
  };

  /* Posting */

  /** Resolves when the post has arrived, or is back on the step from which it was sent. */
  async post(): Promise<void> {
    if (this.isPosting) return;
    const from = this.modalState!;
    runInAction(() => (this.isPosting = true));
    if (from === "edit_item") this.enter("uploading_item");
    try {
      const post = this.#finished();
      const { packPost } = await fetchPacking();
      const zipFile = await packPost(post, this.editActions);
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
    const { personId, currentRole } = accountStore;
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
      itemData,
      classId,
      folderTags,
      checkedSkillIds,
      taggedStudents: [...this.taggedStudents],
      poster: { currentRole: accountStore.currentRole, personId: accountStore.personId },
    };
  }

  /* Unfinished work */

  get canAutosave(): boolean {
    const { attachmentTargetType, promptObj, currentUserId, isTryItMode } = this.attributes;
    if (isTryItMode || NEVER_AUTOSAVED.includes(attachmentTargetType)) return false;
    const isForSomebody = promptObj ?? (this.isNew ? undefined : currentUserId);
    return !(accountStore.isClassCodeSharedStudent() && isForSomebody);
  }

  get autosaveContext(): AutosaveContext {
    const { currentUserId, promptObj } = this.attributes;
    const { item_id, version, edit_id } = this.itemData;
    return {
      personId: accountStore.personId ?? "",
      taggedPersonId: currentUserId,
      classId: this.classId ?? "",
      promptId: promptObj?.prompt_id,
      promptTemplateItemId: promptObj?.template_item_id ?? undefined,
      ...(this.isNew ? { newItemId: item_id } : { itemId: item_id, itemVersion: version, editId: edit_id }),
    };
  }

  readonly autosaveDrawing: NonNullable<CreativeToolsHost["autosaveDrawing"]> = (...work) => {
    const [
      pages,
      compositeImageURLs,
      compositeImageScaleMappings,
      currentPageId,
      questions,
      questionResponses,
    ] = work;
    if (!pages || !this.editor.host || this.isReleased || !this.canAutosave) return;
    autosaveService.saveCanvas(
      this.autosaveContext,
      {
        pages,
        compositeImageURLs,
        compositeImageScaleMappings,
        currentPageId,
        questions,
        questionResponses,
        attachment: this.itemData.attachment,
      },
      this.attributes.itemUploadType,
    );
  };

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
    await autosaveService.remove(accountStore.personId ?? "", this.classId);
  }
}

/** The name lasts, so that the service knows the post when it comes a second time. */
const newItem = (): ItemEditorData => ({ ...newItemEditorData(), item_id: crypto.randomUUID() });

/** Its fields are followed; the drawings, files and records in them stay what they are. */
function hold(item: ItemEditorData): ItemEditorData {
  return observable({ ...item }, {}, { deep: false });
}
