/*
 * Loads the school's notifications and lists them with an icon, their text and, if they bring a
 * label for it, a button. A press goes to `act`, which starts an email or the adding of existing
 * teachers. While there is nothing to tell, whether loading, failed or empty, no box is drawn at
 * all.
 */
import { observer } from "mobx-react-lite";
import { get } from "../../core/api/request";
import type { SchoolNotice } from "../../core/records/school_overview";
import { Button } from "../../design/core/button";
import { ErrorFilled } from "../../design/icons/error_filled";
import { UserRoleTeacher } from "../../design/icons/user_role_teacher";
import { Warning } from "../../design/icons/warning";
import { serviceText } from "../../design/text/service_text";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { useFollowing } from "../dashboard/use_following";
import { addExistingTeachers } from "../people/add_people";
import styles from "./overview.module.css";

/**
 * Every `image` that a notice can carry needs an entry, since React throws when it is given an
 * undefined component.
 */
const ICONS = { TEACHER_TEACHING: UserRoleTeacher, WARNING: Warning, RED_ALERT: ErrorFilled };

/** What administrators should know, each with what they can do about it. */
export const Notices = observer(function Notices({ dashboard }: { dashboard: SchoolDashboard }) {
  const { orgId } = dashboard;
  const loaded = useFollowing(dashboard, () =>
    get<{ admin_notifications: SchoolNotice[] }>("/api/org/admin_notifications", { org_id: orgId }),
  );
  // Nobody misses them: a failure only leaves them out.
  const notices = loaded.value?.admin_notifications ?? [];
  if (!notices.length) return null;

  // The two checks are independent of each other, and a notice whose action matches neither does
  // nothing when pressed.
  const act = ({ action }: SchoolNotice) => {
    // A `mailto:` address hands over to the mail program and leaves the dashboard in place.
    if (action?.action_type === "EMAIL") window.location.assign(`mailto:${action.email_address}`);
    if (action?.modal_type === "add_associated_teachers")
      void addExistingTeachers(dashboard, "pendingTeachers");
  };

  return (
    <section className={styles.box}>
      <h3>Notifications</h3>
      {notices.map((notice) => {
        const { id, image, header, body, button_text } = notice;
        const Icon = ICONS[image];
        return (
          <div key={id} className={styles.notice}>
            <Icon />
            <div>
              <strong>{header}</strong>
              <p>{serviceText(body)}</p>
              {button_text && (
                <Button variant="outlined" size="small" onClick={() => act(notice)}>
                  {button_text}
                </Button>
              )}
            </div>
          </div>
        );
      })}
    </section>
  );
});
