/*
 * Gathers the boxes that narrow the grid: students, groups, folders, skills and, for the grid of
 * activities, activities. Options come from the class and from progress, while the ids chosen
 * stand in progress.filters. SimpleBox joins the two for one filter, turning ids into chips for
 * FilterBox and the changed chips back into ids for setFilters. As these components are observers,
 * they redraw when the filters change.
 */
import { observer } from "mobx-react-lite";
import { BLOG_TAG_ID, FLAG_TAG_ID, TEACHERS_FOLDERS } from "../../core/records/item";
import type { StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { CircularProgress } from "../../design/core/circular_progress";
import { FolderSolid } from "../../design/icons/folder_solid";
import { t } from "../../strings";
import type { FilterKey } from "../data/address";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import { ActivityBox } from "./activity_box";
import { FilterBox, type FilterOption } from "./filter_box";
import styles from "./filter_panel.module.css";
import { holdsText } from "../../core/shared/search_text";
import { SkillBox } from "./skill_box";

type Props = { controller: ProgressDashboardController };

/** No folders of the class itself. */
const OTHER_FOLDERS: readonly string[] = [
  BLOG_TAG_ID,
  FLAG_TAG_ID,
  ...TEACHERS_FOLDERS.map(({ tag_id }) => tag_id),
];

/** Narrows the grid. Every choice changes the address, and the grid follows that. */
export const FilterPanel = observer(function FilterPanel({ controller }: Props) {
  const { classInfo, progress } = controller;
  const { filters, groups, kind } = progress;
  // All three have to be loaded before any box is drawn. SimpleBox labels each id that it finds in
  // no option as unknown, so drawing earlier would show chosen students or folders under that name
  // for a while.
  if (!classInfo.students || !classInfo.class_tag_list || !progress.knownSkills.ofClass) {
    return <CircularProgress className={styles.waiting} />;
  }
  // The filter returns a new array, so sorting it leaves the order of the list in classInfo
  // untouched.
  const folders = classInfo.class_tag_list.objects
    .filter(({ tag_id }) => !OTHER_FOLDERS.includes(tag_id))
    .sort((one, other) => one.tag_name.localeCompare(other.tag_name));
  // The boxes for groups and folders also appear when the class has none but the filters still
  // name some. Without them such a filter would go on narrowing the grid with no chip to remove it
  // by. Sample students are not offered.
  return (
    <div className={styles.panel}>
      <SimpleBox
        controller={controller}
        filter="students"
        event="changeStudentsFilter"
        testId=":use-student-filters"
        label={t("progressDashboard:studentFilterLabel")}
        placeholder={t("progressDashboard:studentFilterPlaceholder")}
        unknown={t("progressDashboard:unknownStudentDisplayName")}
        options={classInfo.students.objects
          .filter(({ is_sample_student }) => !is_sample_student)
          .map((student) => ({
            id: student.person_id,
            label: student.display_name,
            picture: <Picture {...student} />,
          }))}
      />
      {(Boolean(groups?.length) || Boolean(filters.groups?.length)) && (
        <SimpleBox
          controller={controller}
          filter="groups"
          event="changeStudentsFilter"
          testId=":use-student-group-filters"
          label={t("progressDashboard:studentGroupFilterLabel")}
          placeholder={t("progressDashboard:studentGroupFilterPlaceholder")}
          unknown={t("progressDashboard:unknownStudentGroupDisplayName")}
          options={(groups ?? []).map(({ person_group_id, name, icon_url }) => ({
            id: person_group_id,
            label: name,
            picture: <Avatar src={icon_url} isGroup size={24} imageOnly />,
          }))}
        />
      )}
      {(folders.length > 0 || Boolean(filters.folders?.length)) && (
        <SimpleBox
          controller={controller}
          filter="folders"
          event="changeFoldersFilter"
          testId=":use-folder-filters"
          label={t("progressDashboard:folderFilterLabel")}
          placeholder={t("progressDashboard:folderFilterPlaceholder")}
          unknown={t("progressDashboard:unknownFolderName")}
          options={folders.map(({ tag_id, tag_name, tag_color }) => ({
            id: tag_id,
            label: tag_name,
            picture: <FolderSolid size={20} color={tag_color} />,
          }))}
        />
      )}
      <SkillBox controller={controller} />
      {kind === "activities" && <ActivityBox controller={controller} />}
    </div>
  );
});

/**
 * Takes the whole student by spreading, but needs only the photo.
 */
function Picture({ profile_photo_url }: StudentRecord) {
  return <Avatar src={profile_photo_url} size={24} imageOnly />;
}

interface SimpleBoxProps extends Props {
  /**
   * The key in progress.filters that this box both reads and writes.
   */
  filter: FilterKey;
  event: string;
  testId: string;
  label: string;
  placeholder: string;
  /**
   * The full list; SimpleBox narrows it by the typed text, and FilterBox leaves out what is
   * chosen.
   */
  options: readonly FilterOption[];
  /** Names what the address asks for and the class no longer has. */
  unknown: string;
}

/** For what the class has only a few of. */
const SimpleBox = observer(function SimpleBox({
  controller,
  filter,
  options,
  unknown,
  ...box
}: SimpleBoxProps) {
  const { progress } = controller;
  // A filter that is not set counts as an empty choice.
  const ids = progress.filters[filter] ?? [];
  const isKnown = (id: string) => options.some((option) => option.id === id);
  // Chips follow the order of the options, with unknown ids last. With options a and b and the ids
  // c and a, the chips are a and then c under the unknown label. As a change writes the ids of all
  // chips, c stays in the filter until somebody removes it.
  return (
    <FilterBox
      {...box}
      findOptions={(text) => [{ items: options.filter(({ label }) => holdsText(label, text)) }]}
      chosen={[
        ...options.filter(({ id }) => ids.includes(id)),
        ...ids.filter((id) => !isKnown(id)).map((id) => ({ id, label: unknown })),
      ]}
      onChange={(chosen) => progress.setFilters({ [filter]: chosen.map(({ id }) => id) })}
    />
  );
});
