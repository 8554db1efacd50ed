import { classDataManager } from "../../console/data/class_data_manager";
import { classService } from "../../console/navigation/class_service";
import type { FooterButton } from "../../console/navigation/nav_panel_footer";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { ClassFolder } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Archive } from "../../design/icons/archive";
import { t } from "../../strings";
import { openFolderSelector } from "../dialogs";
import {
  activitiesPath,
  activitySections,
  type ActivitySection,
  type ActivityViewer,
} from "./activity_sections";
import { getDefaultFooterButtons } from "./footer_buttons";

const SCREEN = "ClassActivitiesTab";

function viewer(): ActivityViewer {
  if (accountStore.isInstructor()) return "instructor";
  if (accountStore.isClassCodeSharedStudent()) return "sharedDevice";
  return accountStore.currentRole === "student" ? "student" : "other";
}

function place() {
  const { classId = "", filter, folderId, timestamp } = router.current?.params ?? {};
  return { classId, filter, folderId, timestamp };
}

function track(event: string): void {
  trackScreenEvent(event, SCREEN, { class_id: place().classId });
}

/** An activity that the address had opened stays closed. */
function goTo(path: string): void {
  const { activity: _, ...search } = router.location.search;
  navService.goToPath(path, false, search);
}

/** Asks from which folder the activities on show are to be. Their filter stays. */
export async function chooseActivityFolder(): Promise<void> {
  track("FilterByFolder");
  const { classId, filter } = place();
  const folder = await openFolderSelector({ classId, isForActivities: true }).result;
  if (folder === undefined) return;
  goTo(activitiesPath(classId, filter, folder?.tag_id));
}

/** Which activities of the class are on show, and the ways to others. The address knows. */
export class ActivityFilters {
  readonly isInstructor = accountStore.isInstructor();
  /** Somebody may have pressed something else, which is still on its way. */
  readonly #isHere = watchPlace();

  /** `archiveMany` asks for a date, and archives what was assigned until then. `renew` looks for what has come since. */
  constructor(
    private readonly archiveMany: () => void,
    private readonly renew: () => void,
  ) {}

  get sections(): readonly ActivitySection[] {
    return activitySections(viewer()).sections;
  }

  get selected(): ActivitySection | undefined {
    return activitySections(viewer(), place().filter).selected;
  }

  get folder(): ClassFolder | null {
    const { classId, folderId } = place();
    return folderId ? classDataManager.getFolder(classId, folderId) : null;
  }

  /** The folder stays. */
  select = (section: ActivitySection): void => {
    track(section.event);
    const { classId, filter, folderId, timestamp } = place();
    // "Calendar" leads from one of its days to the month, and "To Do" from all activities, to which links lead, to those.
    const isOnShow = section.filter === filter && !timestamp && this.#isHere();
    if (isOnShow) this.renew();
    else goTo(activitiesPath(classId, section.filter, folderId));
  };

  openLibrary = (): void => {
    classService.openActivityLibraryPage();
    trackingService.trackGenericEvent("open_prompt_library", "activities_tab_right_panel");
  };

  get footerButtons(): readonly FooterButton[] {
    const archivesMany = flagStore.isOn("enable-bulk-archive-activities");
    if (!archivesMany || !this.isInstructor) return getDefaultFooterButtons(this.isInstructor);
    if (this.selected?.id !== "class_prompts" && this.selected?.id !== "calendar_prompts") return [];
    // It would archive those of all folders.
    if (place().folderId) return [];
    const text = t("promptFeed:bulkArchiveActivities");
    return [
      {
        testId: ":bulk-archive-activities",
        text,
        ariaLabel: text,
        icon: Archive,
        onClickFn: () => {
          track("ActivitiesBulkArchive");
          this.archiveMany();
        },
      },
    ];
  }
}
