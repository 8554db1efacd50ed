import { archiveOrRestoreClass, openManageClassModal } from "../../classes";
import { orgDataManager } from "../../console/data/org_data_manager";
import { ShortNames } from "../../console/elements/short_names";
import type { SchoolClassRow } from "../../core/records/school_tables";
import { Chip } from "../../design/core/chip";
import { Link } from "../../design/core/link";
import { ask } from "../../design/dialogs/ask";
import { Folder } from "../../design/icons/folder";
import { Info } from "../../design/icons/info";
import { AccountSettings } from "../../design/icons/account_settings";
import { formatAmount, t } from "../../strings";
import { AddClassButton } from "../people/add_people";
import { monthRange } from "./month";
import { HelpLink } from "./help_link";
import { journalEntries, messagesEntries } from "./row_menu";
import type { SchoolDashboard } from "./school_dashboard";
import styles from "./cells.module.css";
import type { TableTab } from "./table_tab";

const openClass = (dashboard: SchoolDashboard, classId: string, startPage?: string): Promise<void> =>
  dashboard.reloadAfter(openManageClassModal(startPage, classId));

export const classTab: TableTab<SchoolClassRow> = {
  idOf: (row) => row.class.class_id,
  nameOf: (row) => row.class.name,
  noun: ["class", "classes"],
  archived: "classes",
  searches: ["Class Name", ""],
  notFound: ["No Classes Found", "Sorry, we could not find any classes matching your search."],
  emptyPicture: "classes",
  columns: (dashboard) => [
    {
      title: "Class Name",
      width: "35%",
      sortField: "class.name",
      draw: (row) => <ClassCell row={row} dashboard={dashboard} />,
    },
    {
      title: "Grade Level",
      sortField: "class.grade_level",
      align: "center",
      draw: (row) => row.class.grade_level,
    },
    {
      title: "Posts Added",
      note: monthRange(),
      sortField: "month_items",
      align: "right",
      draw: (row) => formatAmount(row.month_items),
    },
    {
      title: "Family Visits",
      note: monthRange(),
      sortField: "approx_28d_parent_visits",
      align: "right",
      draw: (row) => formatAmount(row.approx_28d_parent_visits),
    },
    {
      title: "Total Posts in Class",
      sortField: "total_items",
      align: "right",
      draw: (row) => formatAmount(row.class.approx_num_items),
    },
    {
      title: "Enrolled Students",
      sortField: "class.num_students",
      align: "right",
      draw: (row) => orgDataManager.getNumRealStudents(row.class),
    },
    {
      title: "Connected Family Members",
      sortField: "class.num_with_access",
      align: "right",
      draw: (row) => row.class.num_with_access,
    },
  ],
  menuOf({ class: info }, dashboard) {
    const { class_id, name, archived } = info;
    return [
      {
        title: "Class Settings",
        icon: <AccountSettings size={20} />,
        onClick() {
          dashboard.track("clicked_class_settings");
          void openClass(dashboard, class_id);
        },
      },
      ...journalEntries(dashboard, "Class", { name, params: { class_id } }),
      ...messagesEntries(dashboard, "class", class_id),
      {
        title: archived ? "Unarchive Class" : "Archive Class",
        icon: <Folder size={20} />,
        isDangerAction: true,
        onClick() {
          dashboard.track(archived ? "clicked_unarchive_class" : "clicked_archive_class");
          void archiveOrRestoreClass(info, () => void dashboard.reloadTable());
        },
      },
    ];
  },
  buttons: (dashboard) => <AddClassButton dashboard={dashboard} />,
  empty: ({ org }) => (
    <p>
      Classes and class details will appear here. To add and update classes in {org.name}, use the{" "}
      <HelpLink to="bulkUpdateHelpLink">Bulk Edit</HelpLink> tool.
    </p>
  ),
};

function ClassCell({ row, dashboard }: { row: SchoolClassRow; dashboard: SchoolDashboard }) {
  const { class_id, name, archived, teachers, has_teachers_not_in_org } = row.class;
  return (
    <div className={styles.cell}>
      <Link href={`#/class/${encodeURIComponent(class_id)}`}>
        {name}
        {archived && " (archived)"}
      </Link>
      {has_teachers_not_in_org && (
        <Chip
          size="small"
          icon={<Info size={16} />}
          label={t("manageTeachers:addedByCoTeacherChipOrgDash")}
          onClick={() =>
            void explainTeachers(name, () => openClass(dashboard, class_id, "manage_teachers_as_admin"))
          }
        />
      )}
      <span className={styles.details}>
        <ShortNames
          names={teachers.objects.map(({ display_name }) => display_name)}
          most={3}
          title="Current Teachers"
        />
      </span>
    </div>
  );
}

async function explainTeachers(className: string, manage: () => Promise<void>): Promise<void> {
  const isSure = await ask({
    title: t("manageTeachers:addedByCoTeacherChipOrgDash"),
    message: (
      <>
        <p>{t("manageTeachers:orgDashChipDialog.dialogText1", { className })}</p>
        <p>{t("manageTeachers:orgDashChipDialog.dialogText2")}</p>
      </>
    ),
    ok: "Manage Teachers",
    tone: "NEUTRAL",
  });
  if (isSure) await manage();
}
