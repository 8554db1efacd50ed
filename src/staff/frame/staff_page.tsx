/*
 * Gives staff pages their shared surroundings: a row of links above the content, and the settings
 * for bar and window title. `StaffPage` draws the row from `MENU` and puts the page's own content
 * below it, while `staffFrame` is handed over separately when a screen is defined.
 */
import { Fragment, type ReactNode } from "react";
import type { Frame } from "../../console/frame/frame";
import { Link } from "../../design/core/link";
import styles from "./staff_page.module.css";

/**
 * The start of a path decides how it opens. "/admin/blogs_dashboard" becomes
 * "#/admin/blogs_dashboard" and stays within the app; "/api/admin/dashboard/rt" is used as it is
 * and opens in a new tab. Paths also serve as React keys, so each may stand here once.
 */
const MENU: readonly [title: string, path: string][] = [
  ["Schools", "/admin/schools_dashboard"],
  ["School Record Search", "/admin/school_records_dashboard"],
  ["Districts", "/admin/districts_dashboard"],
  ["Blogs", "/admin/blogs_dashboard"],
  ["Surveys", "/admin/survey_dashboard"],
  ["Stats", "/admin/dashboard/stats2"],
  ["RT Stats", "/api/admin/dashboard/rt"],
  ["Notifications", "/admin/notifications_dashboard"],
  ["Email Tests", "/admin/email_tests_dashboard"],
  ["Acct. Verify Stats", "/admin/account_verification_stats"],
  ["Scheduled Tasks", "/admin/scheduled_tasks_dashboard"],
  ["Support Tools", "/admin/user_support_tools"],
  ["Dynamo Browser", "/admin/dynamo_browser"],
  ["GC Dynamo Browser", "/admin/gc_dynamo_browser"],
  ["Activity Library Manager", "/admin/prompt_library"],
  ["Share Activity Modal", "/admin/share_activity_modal"],
  ["Upload File", "/admin/upload_file"],
  ["QA Tools", "/admin/qa_tools"],
  ["Admins Configuration", "/admin/admins_config"],
];

/** A page of Kivora's own staff, with the way to the others on top. */
export function StaffPage({ children }: { children: ReactNode }) {
  // The dash is drawn before every entry but the first, so none is left over at the end.
  return (
    <section className={styles.page}>
      <nav className={styles.menu} aria-label="Staff pages">
        {MENU.map(([title, path], index) => (
          <Fragment key={path}>
            {index > 0 && " - "}
            {path.startsWith("/api/") ? (
              <Link href={path} target="_blank">
                {title}
              </Link>
            ) : (
              <Link href={`#${path}`}>{title}</Link>
            )}
          </Fragment>
        ))}
      </nav>
      {children}
    </section>
  );
}

/** In the bar and in the browser's tab. Some pages have none. */
export function staffFrame(title?: string): Frame {
  // Without a title both places get undefined, and the white background remains.
  return { title, windowTitle: title, isWhite: true };
}
