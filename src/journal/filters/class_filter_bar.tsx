/*
 * Shows in one line whose posts and which folder are being looked at, with buttons to export and
 * to clear the filter while one is set. What is displayed comes from the props, whereas the export
 * and the clearing read the address at the moment of the press. Clearing works by going to a path
 * without the filter, so the bar keeps no state of its own. A press on the line itself is left to
 * the parent.
 */
import { observer } from "mobx-react-lite";
import { FEED_TYPES } from "../../console/constants/states";
import { classDataManager } from "../../console/data/class_data_manager";
import { filterParams, getJournalPath, readFilter } from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { ClassFolder, StudentGroup, StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { Close } from "../../design/icons/close";
import { FolderSolid } from "../../design/icons/folder_solid";
import { Right } from "../../design/icons/right";
import { t } from "../../strings";
import { openExport } from "../dialogs";
import { getChildPath } from "../feeds/family/child_names";
import styles from "./class_filter_bar.module.css";

export interface JournalFilters {
  studentFilter?: Partial<StudentRecord> | null;
  studentGroupFilter?: StudentGroup | null;
  folderFilter?: Partial<ClassFolder> | null;
}

interface ClassFilterBarProps extends JournalFilters {
  feedType: string;
  /** A press on what is shown offers something else. */
  onClick: () => void;
}

/** Says whose posts one is looking at, and from which folder. */
export const ClassFilterBar = observer(function ClassFilterBar(props: ClassFilterBarProps) {
  const { feedType, studentFilter, studentGroupFilter, folderFilter, onClick } = props;
  const { classId = "" } = router.current?.params ?? {};
  // The family feed, and each feed with "prompts" in its type, has no row of people to choose
  // from. There the bar neither falls back to everyone nor offers the export.
  const showsPeople = feedType !== FEED_TYPES.family && !feedType.includes("prompts");
  // Goes by the records that were handed in, not by the ids in the address. While a filter's
  // record is still null, the buttons for it stay away.
  const isFiltered = Boolean(studentFilter || studentGroupFilter || folderFilter);
  // The first match wins: a student, then a group, then everyone in the class with the class icon.
  // Where people are not shown and none is given, this is false and the line consists of the
  // folder part alone.
  const person = studentFilter
    ? { picture: studentFilter.profile_photo_url, name: studentFilter.display_name }
    : studentGroupFilter
      ? {
          picture: studentGroupFilter.icon_url,
          isGroup: true,
          name: t("taggedStudentList:groupLabel", { group: studentGroupFilter.name }),
        }
      : showsPeople && {
          picture: classDataManager.get(classId).icon_url,
          name: t("journalFeed:filterEveryone"),
        };
  return (
    <div className={styles.bar}>
      <ButtonBase
        className={joinClasses(styles.line, person && folderFilter && styles.crowded)}
        onClick={onClick}
      >
        {person && (
          <>
            <Avatar src={person.picture} isGroup={person.isGroup} size={28} imageOnly />
            <span className={styles.name} dir="auto">
              {person.name}
            </span>
            <Right size={18} className={styles.separator} />
          </>
        )}
        {folderFilter?.tag_icon_url ? (
          <img src={folderFilter.tag_icon_url} alt="" width={22} height={22} />
        ) : (
          <FolderSolid size={22} color={folderFilter?.tag_color ?? "var(--primary)"} />
        )}
        {folderFilter ? (
          <span className={styles.folder} dir="auto">
            {folderFilter.tag_name}
          </span>
        ) : (
          <span className={styles.allFolders}>
            <span>{t("journalFeed:filterAllFolders")}</span>
          </span>
        )}
      </ButtonBase>
      {isFiltered && (
        <>
          {showsPeople && canExport() && (
            <Button size="small" variant="outlined" className={styles.print} onClick={exportJournal}>
              {t("journalFeed:printPDF")}
            </Button>
          )}
          <IconButton
            size="small"
            testId=":journal-clear-filter-button"
            aria-label="Clear filter"
            onClick={() => clearFilter(feedType)}
          >
            <Close size={20} />
          </IconButton>
        </>
      )}
    </div>
  );
});

/**
 * Both conditions are needed: the export is offered neither inside the mobile app's web view nor
 * to somebody whose current role is student.
 */
function canExport(): boolean {
  return !isMobileWebviewApp() && accountStore.currentRole !== "student";
}

/**
 * Asks for the approved posts of the class, narrowed as the address is. The filter's fields are
 * spread last, so they would replace a field of the same name above them.
 */
function exportJournal(): void {
  const params = router.current?.params ?? {};
  openExport({
    taskParameters: {
      type: "BULK_EXPORT",
      class_id: params.classId,
      approval_status: "approved",
      ...filterParams(readFilter(params), "tag_id"),
    },
  });
}

/**
 * Each kind of feed has its own unfiltered address. The family feed goes back to the child within
 * the class, and the journal keeps its feed type but drops student, group and folder. For prompts
 * the display part is kept: class c1 with filter f1 leads to /activities/class/c1/display/f1, and
 * without a filter to /activities/class/c1. Ids are encoded here because a slash within one would
 * otherwise split the path.
 */
function clearFilter(feedType: string): void {
  const { classId = "", childId = "", filter } = router.current?.params ?? {};
  const encode = encodeURIComponent;
  const path =
    feedType === FEED_TYPES.family
      ? getChildPath(childId, classId)
      : feedType === "prompts"
        ? `/activities/class/${encode(classId)}${filter ? `/display/${encode(filter)}` : ""}`
        : getJournalPath({ classId, feedType });
  navService.goToPath(path);
}
