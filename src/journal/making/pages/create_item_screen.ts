import { accountService } from "../../../console/account/account_service";
import { navService } from "../../../console/navigation/nav_service";
import { defineScreen, type OpenRoute } from "../../../console/screen";
import { appConfig } from "../../../console/start/app_config";
import { trackingService } from "../../../console/tracking/tracking_service";
import { isLtiSession } from "../../../core/account/lti_launch";
import type { TrackedStep } from "../post_attributes";
import { PostPage } from "./post_page";
import { PostPageController } from "./post_page_controller";

/** Makes a new post. */
class CreateItemController extends PostPageController {
  protected readonly spinnerText = "Posting...";
  protected readonly addsPost = true;
  readonly #isClassFromRoute: boolean;

  constructor(route: OpenRoute) {
    super(route);
    this.#isClassFromRoute = route.params.classId !== undefined;
  }

  override start(): void {
    const { classId, brevolinref } = this.route.params;
    const chosen = classId ?? (brevolinref ? undefined : this.#findClass());
    // Nobody can post without a class, except to a message.
    if (chosen === null) {
      navService.goToAccountHome();
      return;
    }
    this.make({
      itemUploadType: "new",
      classId: chosen,
      attachmentTargetType: brevolinref ? "brevolin_message" : undefined,
      createFlowType: "create:create-item",
      creativeFlowType: "edit:create-item",
      trackEventFn: (step) => trackingService.trackCustomPageView(pageViewOf(step), true),
    });
  }

  /** Undefined: it is asked for at the end. Null: there is none. */
  #findClass(): string | null | undefined {
    if (this.route.params.drawingContentToken === undefined) return accountService.getUserClassId() ?? null;
    const { currentRole, classId, teachesSummaryList, attendsSummaryList } = accountService;
    if (classId ?? accountService.isOneToOneCodeSignInStudent()) return accountService.getUserClassId();
    const classes = currentRole === "student" ? attendsSummaryList : teachesSummaryList;
    if (currentRole !== "student" && currentRole !== "teacher") return undefined;
    if (!classes.length) return null;
    return classes.length === 1 ? classes[0]!.class_id : undefined;
  }

  close(): void {
    if (isLtiSession()) this.closeWindow();
    else if (this.#isClassFromRoute && appConfig.haveNavigated) navService.goBack();
    else navService.goToAccountHome();
  }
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

function pageViewOf({ modalState, originalItemType: type = "", firstItem }: TrackedStep): string {
  const isNote = type === "text";
  const own: Partial<Record<string, string>> = {
    edit_text: isNote ? "editText" : "addCaption",
    edit_drawing: type === "drawing" ? "editDrawing" : "addDrawing",
  };
  const step = own[modalState] ?? STEPS[modalState] ?? modalState;
  const kind = step === "chooseType" ? "" : (TYPES[type] ?? type);
  return `/addItem-v2${firstItem ? "-firstItem" : ""}${kind && `/${kind}`}/${step}`;
}

export default defineScreen(CreateItemController, PostPage);
