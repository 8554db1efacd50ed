import { accountStore } from "../../core/account/account_store";
import { deviceInfo } from "../../core/environment/device_info";
import { flagStore } from "../../core/flags/flag_store";
import { tell } from "../../design/dialogs/ask";
import { canRecordOrTell } from "../device/can_record";
import { features } from "../features";
import { router } from "../router/console_router";
import { navService } from "./nav_service";
import { openInLaunch } from "./open_in_launch";

type EditOutcome = "saved" | "discard";

/** What needs a camera or a fast canvas, and why one wants the app on a phone. */
const MAKING = {
  add: ["Adding posts to student journals", " to add posts"],
  edit: ["Editing posts", " to edit posts"],
  duplicate: ["Duplicating items", " instead"],
  respond: ["Responding to activities on student journals", ""],
  editActivity: ["Editing activities", " to edit activities"],
  library: ["Creating activities", " to create activities"],
} as const;

const LIBRARY = "/activities/library";

interface LibraryView {
  view?: "my_library" | "school";
  promptId?: string;
  shareToken?: string;
  replace?: boolean;
}

interface EditingOptions {
  openInNewTab?: boolean;
  /** Called by the other tab. */
  onFinishEditing?: (outcome: EditOutcome) => void;
  ltiLaunchId?: string | null;
}

/** Opens the screens on which posts and activities are made. */
class ClassService {
  openAddItemPage(): void {
    if (canMake("add")) navService.goToPath(`/item/new/class/${encode(getClassId())}`, true);
  }

  /** Answers whether another tab has it now. */
  openEditItemPage(
    itemId: string,
    classId: string,
    userId: string,
    { openInNewTab = false, onFinishEditing, ltiLaunchId }: EditingOptions = {},
  ): boolean {
    if (!canMake("edit")) return false;
    const path = `/item/${encode(itemId)}/edit/class/${encode(classId)}/user/${encode(userId)}`;
    if (ltiLaunchId) return openInLaunch(path, ltiLaunchId);
    const hasOwnTab = openInNewTab && accountStore.isInstructor() && flagStore.isOn("edit-item-in-new-tab");
    // The same post comes back to the same tab. A browser that allows no further window edits here.
    const tab = hasOwnTab && window.open(`#${path}?closeonend`, `KIVORA_${itemId}`);
    if (tab) Object.assign(tab, { onFinishEditing });
    else navService.goToPath(path, true);
    return Boolean(tab);
  }

  async openDuplicateItemPage(itemId: string, classId: string): Promise<void> {
    if (!canMake("duplicate")) return;
    const personId = accountStore.personId ?? (await chooseStudent(classId));
    if (!personId) return;
    const path = `/item/${encode(itemId)}/duplicate/class/${encode(classId)}/user/${encode(personId)}`;
    navService.goToPath(path, true);
  }

  /** Both answer whether another tab has it now. */
  respondToActivityWithNewItem(
    promptId: string,
    classId: string,
    studentId?: string | null,
    ltiLaunchId?: string | null,
  ): boolean {
    const student = studentId ? `/${encode(studentId)}` : "";
    return respond(`/item/new/class/${encode(classId)}/prompt/${encode(promptId)}${student}`, ltiLaunchId);
  }

  respondToActivityWithTemplateItem(
    {
      prompt_id,
      template_item_id,
      class_id,
    }: { [id in "prompt_id" | "template_item_id" | "class_id"]: string },
    userId: string,
    ltiLaunchId?: string | null,
  ): boolean {
    const copy = `/item/${encode(template_item_id)}/duplicate/class/${encode(class_id)}/user/${encode(userId)}`;
    return respond(`${copy}/prompt/${encode(prompt_id)}`, ltiLaunchId);
  }

  openEditActivityPage(promptId: string): void {
    if (canMake("editActivity")) navService.goToPath(`/activities/${encode(promptId)}/edit`);
  }

  openActivityLibraryPage(replace = false): void {
    openLibrary({ replace });
  }

  /** An activity that somebody has shared. */
  openSharedActivityPage(promptId: string, shareToken: string): void {
    openLibrary({ promptId, shareToken, replace: true });
  }

  openMyActivityLibraryPage(): void {
    openLibrary({ view: "my_library" });
  }

  openSchoolLibraryPage(): void {
    openLibrary({ view: "school" });
  }

  goToCreateActivity(): void {
    navService.goToPath(`${LIBRARY}/create/class`);
  }

  /** In place of the current page, to which nobody wants to go back. */
  redirectToLibraryUrl(path: string): void {
    window.location.replace(`${navService.getFullBasePath()}${path}`);
  }

  openProductPage(product: string): void {
    this.redirectToLibraryUrl(`${LIBRARY}?product=${encode(product)}`);
  }

  /** The first activities for a new class: the collection for beginners only covers the lower grades. */
  openActivityLibraryGetStartedPage(grade: string): void {
    const forBeginners = `${LIBRARY}?product=getting-started-kivora`;
    const isLower = grade === "Pre-K" || grade === "K" || parseInt(grade) < 6;
    const level = `&grade_level=${encode(grade)}`;
    if (grade === "other") this.redirectToLibraryUrl(forBeginners);
    else this.redirectToLibraryUrl(`${isLower ? forBeginners : `${LIBRARY}?community`}${level}`);
  }
}

const encode = encodeURIComponent;

function getClassId(): string {
  return router.current?.params.classId ?? accountStore.getUserClassId() ?? "";
}

/** Where the device can't, an alert says what to do instead. */
function canMake(what: keyof typeof MAKING): boolean {
  const [making, purpose] = MAKING[what];
  return canRecordOrTell(
    `${making} is not supported on the mobile website. Please download the Kivora app${purpose}.`,
    unsupportedBrowser(making),
  );
}

function unsupportedBrowser(making: string): string {
  return `${making} is not supported on this browser. Please use the latest versions of Chrome or Firefox instead.`;
}

async function chooseStudent(classId: string): Promise<string | undefined> {
  return (await features.openStudentPicker({ classId }).result)?.person_id;
}

function respond(path: string, ltiLaunchId?: string | null): boolean {
  if (!canMake("respond")) return false;
  if (ltiLaunchId) return openInLaunch(path, ltiLaunchId);
  navService.goToPath(path);
  return false;
}

function openLibrary({ view, promptId, shareToken, replace }: LibraryView): void {
  if (!promptId && !shareToken && !canOpenLibrary()) return;
  const { location } = router;
  location.setPath(LIBRARY).setSearch({
    ...(view ? { [view]: true } : { classId: getClassId() || null, default_grade: true }),
    ...(promptId && shareToken && { promptId, shareToken }),
  });
  if (replace) location.replace();
}

function canOpenLibrary(): boolean {
  if (!flagStore.isOn("allow-activity-library-on-mobile-web")) {
    return canMake("library");
  }
  if (deviceInfo.isInternetExplorer) {
    void tell({ message: unsupportedBrowser(MAKING.library[0]) });
  }
  return !deviceInfo.isInternetExplorer;
}

export const classService = new ClassService();
