import { action, observable, observableRef, runInAction, toJS } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { classDataManager, type CachedClass } from "../../console/data/class_data_manager";
import { nameWindow } from "../../console/frame/window_title";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { APPROVAL_STATUS } from "../../core/records/enums";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { NavBarButton } from "../../creative_tools";
import type { Chosen, UnfinishedPost } from "../unfinished/unfinished_post";
import { newItemEditorData, type ItemEditorData, type ItemUploadType } from "../records/item_editor_data";
import { isInClassCodeGrades } from "../records/item_helpers";
import { isForStudent, type PostTicks } from "../upload/upload_fields";
import { ChosenPhotos } from "./add_files/chosen_photos";
import type { PostSituation, PostStep } from "./next_step";
import type { PostAttributes } from "./post_attributes";
import { getTitle, getWindowTitle } from "./titles";
import { VoiceClip } from "./voice_clip";

/** A post on its way, until the service has it: its content, its class and people, and the step in which it is. */
export class PostInMaking {
  @observable accessor step: PostStep | null = null;
  /** What was chosen, then the `ItemType` that this has become. */
  @observable accessor itemType: string | undefined;
  @observable accessor itemUploadType: ItemUploadType;
  /** To be read; `change` writes it. */
  @observableRef accessor itemData: ItemEditorData;
  readonly photos = new ChosenPhotos();
  readonly voice = new VoiceClip();
  readonly taggedStudents = observable.set<string>();
  /** What is ticked in the step for folders and skills, also while somebody looks at an earlier one. */
  readonly ticks: PostTicks = observable({ folders: [], skills: [] }, {}, { deep: false });
  @observable accessor classId: string | undefined;
  /** Empty until it has come, and for posts without a class. */
  @observableRef accessor classInfo: Partial<CachedClass> = {};
  /** The class has no post yet. */
  #isFirst = false;

  /** Packs and sends it. Until that ends, nothing in it can change. */
  readonly sending = new OneAtATime();
  /** Somebody has deleted the post while it was changed. */
  isStoredPostDeleted: boolean;
  isReleased = false;
  /** Its author can't post here any more: it is offered to them at home. */
  goesOnElsewhere = false;
  /** It couldn't be sent, and is kept: its author may leave it for later. */
  @observable accessor canWait = false;
  isDisposed = false;
  readonly #cleanups: (() => void)[] = [];

  constructor(readonly attributes: PostAttributes) {
    const { originalItem, unfinished } = attributes;
    this.itemType = originalItem?.primary_item_type;
    this.itemUploadType = attributes.itemUploadType;
    this.classId = attributes.classId;
    this.isStoredPostDeleted = unfinished?.isPostDeleted ?? false;
    const { students = [], ...ticks } = unfinished?.chosen ?? {};
    runInAction(() => {
      this.taggedStudents.replace(students);
      Object.assign(this.ticks, ticks);
    });
    const item = originalItem ?? newItem();
    this.itemData = hold({ ...item, ...(unfinished && restored(item, unfinished)) });
  }

  get chosen(): Chosen {
    const { folders, skills } = this.ticks;
    return { students: [...this.taggedStudents], folders, skills: skills.map((skill) => toJS(skill)) };
  }

  /** Nobody looks at it any more. */
  dispose(): void {
    this.isDisposed = true;
    for (const cleanup of this.#cleanups.splice(0)) cleanup();
  }

  onDispose(...cleanups: (() => void)[]): void {
    this.#cleanups.push(...cleanups);
  }

  /** Somebody has decided to leave, or the post has arrived: nothing here needs to be kept any more. */
  release(): void {
    this.isReleased = true;
  }

  readonly change = action((fields: Partial<ItemEditorData>): void => {
    Object.assign(this.itemData, fields);
  });

  /** What was drawn or written is to be forgotten. */
  empty(): void {
    this.itemData = hold(newItem());
  }

  /** Reports count how far people come with a new post. */
  enter(step: PostStep): void {
    const isAnother = step !== this.step;
    this.step = step;
    const windowTitle = getWindowTitle(this);
    if (windowTitle) nameWindow(windowTitle);
    if (isAnother) this.track(step);
  }

  track(step: PostStep): void {
    const { itemType, attributes } = this;
    if (this.isNew) attributes.trackEventFn?.({ step, itemType, isFirst: this.#isFirst });
  }

  /**
   * What is known of the class serves at once, and follows its students and settings of today. False when the class didn't come.
   * Whoever waits for it has been told, and may try again.
   */
  async loadClass(): Promise<boolean> {
    if (!this.hasClass) return true;
    classDataManager.renew(this.classId!);
    if (this.classInfo.class_id === this.classId) return true;
    try {
      const counts = this.isNew && accountStore.isInstructor();
      const { classInfo, itemCount } = counts
        ? await classDataManager.loadWithItemCount(this.classId!)
        : { classInfo: await classDataManager.load(this.classId!), itemCount: 1 };
      this.#isFirst = itemCount < 1;
      this.classInfo = classInfo;
      return true;
    } catch (error) {
      void tellError(error);
      return false;
    }
  }

  get hasClass(): boolean {
    return Boolean(this.classId) && accountStore.currentRole !== "parent";
  }

  get isNew(): boolean {
    return this.itemUploadType === "new";
  }

  /** Before the first Done of a new post. */
  get isCreating(): boolean {
    return ["choose_type", "create_item", "uploading_file"].includes(this.step ?? "choose_type");
  }

  /** A screenshot was taken elsewhere, and became a post without a class. */
  get isFromExtension(): boolean {
    return router.current?.params.drawingContentToken !== undefined;
  }

  /** It is chosen at the end. Visitors who try an activity get one when they sign up. */
  get lacksClass(): boolean {
    return !this.classId && (this.isFromExtension || Boolean(this.attributes.isTryItMode));
  }

  get usesKidNoteFont(): boolean {
    return isInClassCodeGrades(this.classInfo.grade_level);
  }

  get title(): string {
    return getTitle(this);
  }

  get hiddenNavBarButtons(): readonly NavBarButton[] {
    const { hiddenNavBarButtons = [], attachmentTargetType, isTryItMode } = this.attributes;
    const canHaveDrafts =
      !attachmentTargetType &&
      !isTryItMode &&
      !accountStore.isClassCodeSharedStudent() &&
      !this.#staysHandedIn;
    return canHaveDrafts ? hiddenNavBarButtons : [...hiddenNavBarButtons, "saveDraft"];
  }

  /** As a draft it would be gone for everybody else who has it, or every student could change it. */
  get #staysHandedIn(): boolean {
    const { approval_status, permissions, isCommon } = this.itemData;
    const isHandedIn = this.itemUploadType === "edit" && approval_status !== APPROVAL_STATUS.DRAFT;
    const isOthersToo = accountStore.isInstructor() ? permissions?.can_send_back === false : isCommon;
    return isHandedIn && Boolean(isOthersToo);
  }

  get poster() {
    return { currentRole: accountStore.currentRole, personId: accountStore.personId };
  }

  get situation(): PostSituation {
    const { activity, isAttachment, attachmentTargetType, isTryItMode } = this.attributes;
    const isInstructor = accountStore.isInstructor();
    const isForOneStudent = isForStudent({ ...this.attributes, poster: this.poster });
    // A teacher has corrected an answer. Whose it was has gone with it.
    const isNobodys = isInstructor && this.isStoredPostDeleted && !isForOneStudent;
    return {
      itemUploadType: this.itemUploadType,
      itemType: this.itemType,
      hasClass: this.hasClass,
      isStudent: accountStore.currentRole === "student",
      isInstructor,
      isSharedDevice: accountStore.isClassCodeSharedStudent(),
      isForStudent: isForOneStudent,
      hasActivity: activity !== undefined && !isNobodys,
      isTryIt: isTryItMode,
      isAttachment: Boolean(isAttachment || attachmentTargetType),
      folderSelectionMode: this.classInfo.folder_selection_mode,
    };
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
