/*
 * Draws the choice of activities in one of two layouts, a list in the class panel or a row of
 * tabs. Both get their sections, selection and folder from one ActivityFilters object, which reads
 * them from the address. A press goes back to that object, which either changes the address or, if
 * the section is already on show, looks for new activities. The footer and the hint about the
 * library belong to the panel alone.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { NavPanelFooter } from "../../console/navigation/nav_panel_footer";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { List, ListItem, ListItemText } from "../../design/core/list";
import { joinClasses } from "../../design/core/join_classes";
import { Folder } from "../../design/icons/folder";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { t } from "../../strings";
import { FolderGlyph } from "../folders/folder_glyph";
import { ActivityFilters, chooseActivityFolder } from "./activity_filters";
import styles from "./class_nav_content_activities.module.css";

interface ClassNavContentActivitiesProps {
  /** In the panel of the class, or as tabs where there is no panel. */
  position: "class-nav" | "tab-bar";
  /** Activities on show. */
  promptCount: number;
  /** Asks for a date, and archives what was assigned until then. */
  onBulkArchive: () => void;
  /** Looks for what has come since. */
  onRenew: () => void;
}

/** Narrows the activities of a class: by how far they are, by day or by folder. */
export const ClassNavContentActivities = observer(function ClassNavContentActivities({
  position,
  promptCount,
  onBulkArchive,
  onRenew,
}: ClassNavContentActivitiesProps) {
  // Made once and kept for as long as the component lives. It holds on to the two callbacks of the
  // first render, so callers cannot swap them later by passing new ones.
  const [filters] = useState(() => new ActivityFilters(onBulkArchive, onRenew));
  return (
    <>
      <ScreenreaderHeader text={t("promptFeed:feedFilterScreenReaderTitle")} />
      {position === "tab-bar" ? (
        <FilterTabs filters={filters} />
      ) : (
        <>
          <FilterList filters={filters} />
          {filters.isInstructor && promptCount > 0 && <LibraryHint filters={filters} />}
          <NavPanelFooter footerButtons={filters.footerButtons} />
        </>
      )}
    </>
  );
});

interface FiltersProps {
  filters: ActivityFilters;
}

/**
 * Only the selected row carries the folder button, and only there does the folder's name follow
 * the section's, after a dash. A viewer without sections therefore gets no folder button in this
 * layout.
 */
const FilterList = observer(function FilterList({ filters }: FiltersProps) {
  const { sections, selected, folder } = filters;
  return (
    <List aria-label={t("promptFeed:feedFilterScreenReaderTitle")} className={styles.list}>
      {sections.map((section) => {
        // Comparing objects is enough, as `selected` is taken from the same constant list as
        // `sections`.
        const isSelected = section === selected;
        // The calendar's row becomes ":class_nav_filter_calendar_prompts", and its folder button
        // adds "_folders" to that.
        const testId = `:class_nav_filter_${section.id}`;
        return (
          <ListItem
            key={section.event}
            selected={isSelected}
            testId={testId}
            onClick={() => filters.select(section)}
            secondaryAction={
              isSelected && (
                <IconButton
                  aria-label={`${t("promptFeed:filterFolders")}: ${t("promptFeed:filterFoldersAriaLabel")}`}
                  testId={`${testId}_folders`}
                  onClick={() => void chooseActivityFolder()}
                >
                  {folder ? <FolderGlyph folder={folder} /> : <Folder color="var(--primary)" />}
                </IconButton>
              )
            }
          >
            <img src={section.displayImage} alt="" width={40} height={40} />
            <ListItemText
              primary={t(section.displayName) + (isSelected && folder ? ` - ${folder.tag_name}` : "")}
            />
          </ListItem>
        );
      })}
    </List>
  );
});

/**
 * Appears in the panel for instructors once at least one activity is on show. It needs no
 * observer, because it reads nothing from the filters but a fixed method.
 */
function LibraryHint({ filters }: FiltersProps) {
  return (
    <div className={styles.library}>
      <img src={IMAGE_PATHS.EMPTY_STATES.activities_library} alt="" />
      <p>{t("promptFeed:needIdeas")}</p>
      <Link
        instrument="ActivitiesBrowseLibrarySidebar"
        className={styles.whole}
        onClick={filters.openLibrary}
      >
        {t("promptFeed:browseCommunityLibrary")}
      </Link>
    </div>
  );
}

/**
 * Here one folder button follows all the tabs, whichever is selected, and it is there even for a
 * viewer without sections. Its label stays the same; a chosen folder shows only in the glyph.
 * chooseActivityFolder reads the class and the filter from the address, so it needs nothing from
 * here.
 */
const FilterTabs = observer(function FilterTabs({ filters }: FiltersProps) {
  const { sections, selected, folder } = filters;
  return (
    <div className={styles.tabs}>
      {sections.map((section) => (
        <ButtonBase
          key={section.event}
          testId={`:tab_bar_filter_${section.id}`}
          aria-current={section === selected || undefined}
          className={joinClasses(styles.tab, section === selected && styles.current)}
          onClick={() => filters.select(section)}
        >
          <img src={section.displayImage} alt="" width={28} height={28} />
          {t(section.shortName)}
        </ButtonBase>
      ))}
      <ButtonBase
        testId=":tab_bar_filter_folders"
        aria-label={`${t("promptFeed:filterFolders")}: ${t("promptFeed:filterFoldersAriaLabel")}`}
        className={styles.tab}
        onClick={() => void chooseActivityFolder()}
      >
        {folder ? (
          <FolderGlyph folder={folder} />
        ) : (
          <span className={styles.allFolders}>
            <Folder size={16} />
          </span>
        )}
        {t("promptFeed:filterFolders")}
      </ButtonBase>
    </div>
  );
});
