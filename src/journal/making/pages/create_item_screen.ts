/*
 * Opens the screen on which a new post is made, from what the route says. It first settles the
 * class, then loads the activity if the route names one, and only then makes the post. Trying an
 * activity runs through all of it as a separate case: no class is needed, the activity comes from
 * the public source, and closing leads elsewhere. The functions at the end turn the steps of the
 * post into paths for page view tracking.
 */
import { isOneToOneCodeSignInStudent } from "../../../console/account/account_session";
import { accountStore } from "../../../core/account/account_store";
import { getActivityById, getPublicActivityById } from "../../../console/data/activities";
import { errorWords, tellError } from "../../../console/alerts/or_tell";
import { PUBLIC_LIBRARY } from "../../../console/constants/links";
import { navService } from "../../../console/navigation/nav_service";
import { router } from "../../../console/router/console_router";
import { defineScreen, type OpenRoute } from "../../../console/screen";
import { trackingService } from "../../../console/tracking/tracking_service";
import { isLtiSession } from "../../../core/account/lti_launch";
import { loggingService } from "../../../core/logging/logging_service";
import type { Activity } from "../../../core/records/activity";
import { newItemFromTemplate } from "../../records/item_editor_data";
import type { TrackedStep } from "../post_attributes";
import { PostPage } from "./post_page";
import { PostPageController } from "./post_page_controller";

/** Makes a new post, often as the answer to an activity. Visitors may try one without an account. */
class CreateItemController extends PostPageController {
  protected readonly spinnerText = "Posting...";
  protected readonly addsPost = () => true;
  override readonly loadingTitle = "";
  readonly #isClassFromRoute: boolean;
  /**
   * Private fields are set only once super() has returned, so the base constructor must not call
   * open() or close(), which read them.
   */
  readonly #isTryIt = this.route.pattern.startsWith("/try/prompt");

  constructor(route: OpenRoute) {
    super(route);
    this.#isClassFromRoute = route.params.classId !== undefined;
  }

  protected override open(): void {
    const { classId, brevolinref, promptId } = this.route.params;
    // Somebody with an account goes to the library with the same activity. The entry is replaced,
    // so Back doesn't lead here again.
    if (this.#isTryIt && accountStore.isLoggedIn()) {
      router.location.setPath("/activities/library").setSearch({ promptId }).replace();
      return;
    }
    const needsNone = this.#isTryIt || brevolinref;
    // Three outcomes: an id is used as it is, undefined lets the post begin without a class, and
    // null ends it below. A class in the route wins over everything else.
    const chosen = classId ?? (needsNone ? undefined : this.#findClass());
    // Nobody can post without a class, except to a message.
    if (chosen === null) {
      navService.goToAccountHome();
      return;
    }
    void this.#begin(chosen);
  }

  async #begin(classId: string | undefined): Promise<void> {
    const { brevolinref, promptId } = this.route.params;
    const activity = promptId ? await this.#loadActivity(promptId, classId) : undefined;
    // The signal may have been aborted while the activity was loading; then no post is made.
    if (this.signal.aborted) return;
    // Only a trial starts from the template here; otherwise originalItem stays undefined.
    const template = this.#isTryIt && activity?.template_item;
    this.make({
      itemUploadType: "new",
      classId,
      activity,
      originalItem: template ? newItemFromTemplate(template) : undefined,
      studentId: this.studentId,
      isTryItMode: this.#isTryIt,
      attachmentTargetType: brevolinref ? "brevolin_message" : undefined,
      createFlowType: "create:create-item",
      creativeFlowType: "edit:create-item",
      trackEventFn: (step) => trackingService.trackCustomPageView(pageViewOf(step), true),
    });
  }

  /** Without it one can't answer, but still post. */
  async #loadActivity(promptId: string, classId: string | undefined): Promise<Activity | undefined> {
    try {
      // The await matters: a promise returned without it would reject past this catch.
      return await (this.#isTryIt
        ? getPublicActivityById(promptId, true)
        : getActivityById(promptId, classId));
    } catch (error) {
      loggingService.info("Failed to Retrieve Prompt", {
        action: "create_item_controller",
        error: errorWords(error).error_title,
        class_id: classId,
      });
      // Not awaited, so the post opens without waiting for the message to be dealt with.
      void tellError(error);
      return undefined;
    }
  }

  /** Undefined: it is asked for at the end. Null: there is none. */
  #findClass(): string | null | undefined {
    // Without a drawing token a missing class becomes null, which sends the person home. With a
    // token the class may stay open.
    if (this.route.params.drawingContentToken === undefined) return accountStore.getUserClassId() ?? null;
    const { currentRole, authClass, teachesSummaryList, attendsSummaryList } = accountStore;
    if (authClass ?? isOneToOneCodeSignInStudent()) return accountStore.getUserClassId();
    const classes = currentRole === "student" ? attendsSummaryList : teachesSummaryList;
    if (currentRole !== "student" && currentRole !== "teacher") return undefined;
    if (!classes.length) return null;
    // One class is taken at once; with two or more it is undefined, so nothing is guessed.
    return classes.length === 1 ? classes[0]!.class_id : undefined;
  }

  /**
   * The first case that applies wins. The event is tracked before anything leaves the page. A
   * class in the route leads back only if there was navigation before; otherwise the account home
   * is opened.
   */
  close(): void {
    if (this.#isTryIt) trackingService.trackGenericEvent("public_library_link", "try_it_back");
    if (isLtiSession()) this.closeWindow();
    else if (this.#isTryIt) leaveTrial();
    else if (this.returnToMessage()) return;
    else if (this.#isClassFromRoute && navService.hasNavigated) navService.goBack();
    else navService.goToAccountHome();
  }
}

/** Visitors have no home here. */
function leaveTrial(): void {
  // Going back is right only if the page before was of this same origin. Whoever came from another
  // site goes to the public library.
  if (document.referrer.startsWith(window.location.origin)) window.history.back();
  else window.location.assign(PUBLIC_LIBRARY);
}

const TYPES: Partial<Record<string, string>> = {
  text: "note",
  image: "takePhoto",
  upload_file: "uploadFile",
  pdf: "uploadFile/pdf",
};

const STEPS: Partial<Record<string, string>> = {
  create_item: "",
  edit_item: "itemPreview",
  edit_audio: "addAudio",
  tag_students: "tagStudents",
  uploading_item: "itemAdded",
  tag_folders: "tagFoldersAndSkills",
  uploading_file: "uploadingFile",
  choose_type: "chooseType",
};

/**
 * A first post with type "image" at step "edit_text" gives
 * "/addItem-v2-firstItem/takePhoto/addCaption". At "choose_type" the kind is left out:
 * "/addItem-v2/chooseType". Types and steps without an entry appear under their own names.
 */
function pageViewOf({ step, itemType: type = "", isFirst }: TrackedStep): string {
  const isNote = type === "text";
  const own: Partial<Record<string, string>> = {
    edit_text: isNote ? "editText" : "addCaption",
    edit_drawing: type === "drawing" ? "editDrawing" : "addDrawing",
  };
  const page = own[step] ?? STEPS[step] ?? step;
  const kind = page === "chooseType" ? "" : (TYPES[type] ?? type);
  return `/addItem-v2${isFirst ? "-firstItem" : ""}${kind && `/${kind}`}/${page}`;
}

export default defineScreen(CreateItemController, PostPage, { frame: { fillsWindow: true } });
