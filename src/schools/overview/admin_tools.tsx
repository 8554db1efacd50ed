/*
 * Fills the side of a school's overview with boxes for its administrators: roster import, notices,
 * first steps, a list of tools, help links and, for Kivora staff, a further set of buttons.
 * `toolsOf` builds the list afresh on each render, so flags and school settings decide which tools
 * appear. A click on a tool is tracked before the tool opens. The note that staff edit comes back
 * as its dialog's result and is then passed on to the console's school data.
 */
import { observer } from "mobx-react-lite";
import { hasDistrictActivityLibrary } from "../../console/account/districts";
import { accountStore } from "../../core/account/account_store";
import { openBulkFamilyInvitesModal, openHomeLearningStudentCodesModal } from "../../classes";
import { orTell } from "../../console/alerts/or_tell";
import { orgDataManager } from "../../console/data/org_data_manager";
import { STUDENT_LIST_PAGING } from "../../console/constants/school_tables";
import { classService } from "../../console/navigation/class_service";
import { get, getOnce } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import { saveFile } from "../../core/utils/save_file";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { ask, flash, withSpinner } from "../../design/dialogs/ask";
import { openInternalNotes } from "../internal_notes/dialogs";
import { HelpLink } from "../dashboard/help_link";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { openSchoolDomains, openSchoolSettings } from "../settings/dialogs";
import { openActivityReport, openArchiveOldClasses } from "../district/dialogs";
import { openActivationMails, openArchiveStudents } from "../people/dialogs";
import { Notices } from "./notices";
import styles from "./overview.module.css";
import { RosterHelp } from "./setup_checklist";

/**
 * Shared by the button in the roster box and the link in the tool list, so that both read alike.
 */
const IMPORT = "Import & Edit Class Rosters";

const FIRST_PAGE = new URLSearchParams(STUDENT_LIST_PAGING);

/** As schools get it that don't have the larger report yet. */
async function mailActivityReport(org_id: string): Promise<void> {
  // The request starts only after a yes. The message about the email comes last, because a falsy
  // answer from `orTell` ends the function before it.
  const isSure = await ask({
    title: "Student Activity Report",
    message:
      "Get a CSV of recent student activity in Kivora emailed to you. Report includes: student name, student ID, last sign in date, number of posts in the last 1 day and 7 days, activities completed, and activities not completed.",
    ok: "Send Report",
    tone: "NEUTRAL",
  });
  if (!isSure) return;
  const sending = getOnce("/api/org/send_student_activity_email", { org_id });
  if (!(await orTell(withSpinner(null, sending)))) return;
  await flash("Check your email in a few minutes to download your report.", 4000);
}

/**
 * One link in the tool list. `text` is also its React key, so no two tools may share it; `event`
 * is tracked on a click just before `open` runs, and what `open` returns is ignored.
 */
interface Tool {
  text: string;
  event: string;
  open: () => unknown;
  testId?: string;
}

/**
 * Flags read directly in the list decide at render time whether a tool is there, while anything
 * read inside an `open` is read at the click.
 */
function toolsOf(dashboard: SchoolDashboard): Tool[] {
  const { orgId, org, bulkUpdates } = dashboard;
  return [
    {
      text: `Browse ${hasDistrictActivityLibrary() ? "School & District Library" : "School Library"}`,
      event: "clicked_school_district_activity_library",
      open: () => classService.openSchoolLibraryPage(),
    },
    {
      text: "Edit School Settings",
      event: "clicked_edit_school_settings",
      open: () => openSchoolSettings({ orgId }),
    },
    {
      text: IMPORT,
      event: "clicked_import_and_edit_class_rosters_link",
      testId: ":import-and-edit-class-roster-link",
      open: () => bulkUpdates.openSetup(),
    },
    {
      text: "Archive Old Classes",
      event: "clicked_archive_old_classes",
      open: () => openArchiveOldClasses({ scope: { orgId } }),
    },
    {
      text: "Archive Student Accounts",
      event: "clicked_archive_student_accounts",
      open: () => openArchiveStudents({ orgId }),
    },
    {
      text: "Assign Missing Student IDs",
      event: "clicked_assign_missing_student_ids",
      // Opens in a new tab and leaves the dashboard as it is. The id is encoded because a slash or
      // question mark in it would otherwise change the route.
      open: () => window.open(`#/org/${encodeURIComponent(orgId)}/unknown_students?${FIRST_PAGE}`, "_blank"),
    },
    {
      text: "Resend Account Activation Emails",
      event: "clicked_send_activation_emails",
      open: () => openActivationMails({ orgId }),
    },
    ...(flagStore.isOn("student-home-login-code-generation")
      ? [
          {
            text: "Get Home Learning Student Codes",
            event: "clicked_get_home_learning_student_codes",
            open: () => openHomeLearningStudentCodesModal({ type: "org_admin", orgId }),
          },
        ]
      : []),
    ...(flagStore.isOn("admin-family-invites-csv-generation")
      ? [
          {
            text: "Get Families Data and Invite Families",
            event: "clicked_get_families_data_and_invite_families",
            open: () => openBulkFamilyInvitesModal({ orgId }),
          },
        ]
      : []),
    {
      text: "Get Student Activity Report",
      event: "clicked_get_student_activity_report",
      // The link is there either way; the flag picks between the report dialog and the path that
      // confirms and then mails.
      open: () =>
        flagStore.isOn("enable-student-activity-report-download-v2")
          ? openActivityReport({ scope: { orgId } })
          : mailActivityReport(orgId),
    },
    ...(org.lesson_restriction_controls_enabled
      ? [
          {
            text: "Edit Settings for Kivora Lessons",
            event: "clicked_edit_settings_for_kivora_lessons",
            open: () => bulkUpdates.openLessonSettings(),
          },
        ]
      : []),
  ];
}

interface AdminToolsProps {
  dashboard: SchoolDashboard;
  /**
   * False only when the school is known to have no classes; `Overview` passes true while its
   * numbers are still loading. It governs the help box below the tools.
   */
  hasClasses: boolean;
}

/** Beside what goes on in a school: what its administrators should know and do. */
export const AdminTools = observer(function AdminTools({ dashboard, hasClasses }: AdminToolsProps) {
  // The import box and the first steps hang on separate flags. With the new overview tab on,
  // `FirstSteps` gives way to the `SetupChecklist` that `Overview` puts on top for schools without
  // `clever_ids` or `classlink_ids`.
  return (
    <>
      {flagStore.isOn("use-peaceful-coexistence-csv-setup") && (
        <section className={styles.box}>
          <h3>Import Class Rosters</h3>
          <Button
            variant="contained"
            onClick={() => {
              dashboard.track("clicked_import_and_edit_class_rosters");
              void dashboard.bulkUpdates.open("class");
            }}
          >
            {IMPORT}
          </Button>
          <RosterHelp />
        </section>
      )}
      <Notices dashboard={dashboard} />
      {!flagStore.isOn("show-new-school-dashboard-overview-tab") && <FirstSteps dashboard={dashboard} />}
      <section className={styles.box}>
        <h3>Admin Tools</h3>
        <ul className={styles.tools}>
          {toolsOf(dashboard).map(({ text, event, open, testId }) => (
            <li key={text}>
              <Link
                testId={testId}
                onClick={() => {
                  dashboard.track(event);
                  open();
                }}
              >
                {text}
              </Link>
            </li>
          ))}
        </ul>
      </section>
      {hasClasses && (
        <section className={styles.box}>
          <h3>Want more information?</h3>
          <p>
            Check out the <HelpLink to="adminLandingPageLink">Admin Landing Page</HelpLink> or visit our{" "}
            <HelpLink to="adminHelpCenter">Help Center</HelpLink>
          </p>
        </section>
      )}
      {accountStore.isAdmin() && <StaffTools dashboard={dashboard} />}
    </>
  );
});

/** What new schools do first. Most have a larger guide on top of the page. */
const FIRST_STEPS = [
  [
    "Step 1: Invite Administrators",
    "Add Principals, Tech Coordinators, IT, and other school admins to your Kivora Dashboard.",
    "addAdditionalAdminsLink",
  ],
  [
    "Step 2: Add Existing Teachers",
    "If you have teachers already using Kivora, add them to your school account.",
    "addExistingTeachersLink",
  ],
  [
    "Step 3: Import Class Rosters",
    "Upload class rosters to add teachers, students, and classes in bulk.",
    "classRostersHelpLink",
  ],
] as const;

const FirstSteps = observer(function FirstSteps({ dashboard }: { dashboard: SchoolDashboard }) {
  // The default fills in only for undefined, so a school without a status counts as not having
  // imported.
  const { admins, import_status_code = "empty" } = dashboard.org;
  // It takes both a second administrator and an import status other than "empty" to hide the list.
  // Two administrators with the status "empty" still see it, and so does a single one after an
  // import.
  if ((admins?.objects.length ?? 0) > 1 && import_status_code !== "empty") return null;
  return (
    <section className={styles.box}>
      <h3>Setup Checklist</h3>
      {FIRST_STEPS.map(([title, text, link]) => (
        <p key={title}>
          <strong>{title}</strong>
          <br />
          {text} <HelpLink to={link}>Learn How</HelpLink>
        </p>
      ))}
      <p>
        Need help? Visit our <HelpLink to="helpCenterLink">Help Center!</HelpLink>
      </p>
    </section>
  );
});

/** For Kivora's own staff. */
const StaffTools = observer(function StaffTools({ dashboard }: { dashboard: SchoolDashboard }) {
  // `track` is called on its own from here on, so it must work without the dashboard as its
  // `this`.
  const { orgId, org, track } = dashboard;
  // A school without a district id gets no District button.
  const { district_id } = org;
  // Serves both roster buttons: the path decides which text is asked for, and each text in the
  // reply is saved under its own file name. Without a reply, or with an empty text, no file is
  // saved.
  const saveRoster = async (event: string, path: "/api/org/get_log_file" | "/api/org/get_csv_file") => {
    track(event);
    const reply = await orTell(get<{ log_file?: string; csv_file?: string }>(path, { org_id: orgId }));
    if (reply?.log_file) saveFile("roster_log.txt", reply.log_file);
    if (reply?.csv_file) saveFile("roster.csv", reply.csv_file);
  };
  return (
    <section className={styles.box}>
      <Button
        variant="outlined"
        href={`#/admin/update_org/${encodeURIComponent(orgId)}`}
        onClick={() => track("clicked_edit_school")}
      >
        Edit School
      </Button>
      <Button
        variant="outlined"
        onClick={() => void saveRoster("clicked_roster_log_file", "/api/org/get_log_file")}
      >
        Roster Log File
      </Button>
      <Button
        variant="outlined"
        onClick={() => void saveRoster("clicked_roster_csv_file", "/api/org/get_csv_file")}
      >
        Roster CSV File
      </Button>
      <Button
        variant="outlined"
        onClick={async () => {
          track("clicked_internal_notes");
          // Waits until the dialog has closed. A note also comes back when staff leave without
          // saving, because the freshly loaded one may differ from the one in `org`; with an empty
          // result nothing is passed on.
          const saved = await openInternalNotes({ orgInfo: { ...org, org_id: orgId } }).result;
          if (saved) orgDataManager.updateOrgInfo(orgId, { internal_note: saved.internal_note });
        }}
      >
        Internal Notes
      </Button>
      <Button
        variant="outlined"
        onClick={() => {
          track("clicked_edit_domains");
          openSchoolDomains({ orgId });
        }}
      >
        Edit Domains
      </Button>
      {district_id && (
        <Button
          variant="outlined"
          href={`#/district/${encodeURIComponent(district_id)}`}
          onClick={() => track("clicked_district")}
        >
          District
        </Button>
      )}
    </section>
  );
});
