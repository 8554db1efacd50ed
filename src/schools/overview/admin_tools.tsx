import { observer } from "mobx-react-lite";
import { openHomeLearningStudentCodesModal } from "../../classes";
import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { Link } from "../../design/core/link";
import { HelpLink } from "../dashboard/help_link";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { openSchoolSettings } from "../settings/dialogs";
import styles from "./overview.module.css";

interface Tool {
  text: string;
  event: string;
  open: () => unknown;
  testId?: string;
}

function toolsOf(dashboard: SchoolDashboard): Tool[] {
  const { orgId } = dashboard;
  return [
    {
      text: "Browse School Library",
      event: "clicked_school_district_activity_library",
      open: () => classService.openSchoolLibraryPage(),
    },
    {
      ...{ text: "Edit School Settings", event: "clicked_edit_school_settings" },
      open: () => openSchoolSettings(orgId),
    },
    ...(dashboard.flag("STUDENT_HOME_LOGIN_CODE_GENERATION")
      ? [
          {
            text: "Get Home Learning Student Codes",
            event: "clicked_get_home_learning_student_codes",
            open: () => openHomeLearningStudentCodesModal({ type: "org_admin", orgId }),
          },
        ]
      : []),
    ...(dashboard.flag("ADMIN_FAMILY_INVITE_GENERATION")
      ? [
          {
            text: "Get Families Data and Invite Families",
            event: "clicked_get_families_data_and_invite_families",
            open: () => navService.goToPath("/invite_families/").setSearch({ orgId }),
          },
        ]
      : []),
  ];
}

export const AdminTools = observer(function AdminTools({ dashboard }: { dashboard: SchoolDashboard }) {
  return (
    <>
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
      <section className={styles.box}>
        <h3>Want more information?</h3>
        <p>
          Check out the <HelpLink to="adminLandingPageLink">Admin Landing Page</HelpLink> or visit our{" "}
          <HelpLink to="adminHelpCenter">Help Center</HelpLink>
        </p>
      </section>
    </>
  );
});
