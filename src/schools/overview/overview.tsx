/*
 * Lays out a school's overview: banners and the checklist on top, then the week's figures and
 * newest posts, with the administrators' tools at the side. One request for the week feeds the
 * figures, the posts and the question whether the school has classes. Flags and the `org` record
 * decide what stands on top. The tools don't wait for the week, so they are there while it loads
 * or if it fails.
 */
import { observer } from "mobx-react-lite";
import { HomeLearningBanner, openHomeLearningStudentCodesModal } from "../../classes";
import { OnboardingVideo } from "../../console/elements/onboarding_video";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { SchoolWeek } from "../../core/records/school_overview";
import { useLoaded } from "../../core/store/use_loaded";
import { t, today } from "../../strings";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import { AdminTools } from "./admin_tools";
import { Figures } from "./figures";
import styles from "./overview.module.css";
import { RecentPosts } from "./recent_posts";
import { SetupChecklist } from "./setup_checklist";

/** The last week of a school, what its administrators should know, and their tools. */
export default observer(function Overview({ dashboard }: { dashboard: SchoolDashboard }) {
  const { orgId, org } = dashboard;
  // A class count of 0 swaps figures and posts for the onboarding video. The same count is
  // compared with `!== 0` for `AdminTools`, so a week that hasn't loaded counts as having classes,
  // and the help box doesn't wait for the reply.
  const week = useLoaded(() => get<SchoolWeek>("/api/org/overview", { org_id: orgId }));
  // Ids in either list are enough; missing and empty lists both count as none. A rostered school
  // gets no `SetupChecklist`.
  const isRostered = Boolean(org.clever_ids?.length || org.classlink_ids?.length);
  // Six days back and today make the seven that the note on the figures speaks of: on 10 March the
  // heading starts at 4 March.
  const days = [today().subtract(6, "day"), today()].map((date) =>
    t("dates:monthAndDay", { date: date.toDate() }),
  );
  return (
    <div className={styles.overview}>
      {flagStore.isOn("student-home-login-generation-feed-banner-admin") && (
        <HomeLearningBanner
          onPressHomeLearningBanner={() => openHomeLearningStudentCodesModal({ type: "org_admin", orgId })}
        />
      )}
      {org.bulk_archive_in_progress && <output>Bulk archive in progress</output>}
      {flagStore.isOn("show-new-school-dashboard-overview-tab") && !isRostered && (
        <SetupChecklist dashboard={dashboard} />
      )}
      <div className={styles.columns}>
        <section className={styles.main}>
          <Show loaded={week}>
            {({ overview }) =>
              overview.summary.num_classes === 0 ? (
                <OnboardingVideo />
              ) : (
                <>
                  <h2>
                    {days.join(" - ")} at {org.name}
                  </h2>
                  <Figures
                    note="(Last 7 days)"
                    figures={[
                      [overview.week_data.num_items, "Post Added", "Posts Added"],
                      [overview.week_data.num_comments, "Comment", "Comments"],
                      [overview.week_data.num_likes, "Like of Student Work", "Likes of Student Work"],
                      [
                        overview.week_data.num_parent_visits,
                        "Visit by Family Members",
                        "Visits by Family Members",
                      ],
                    ]}
                  />
                  <RecentPosts records={overview.recent_items.objects.map(({ item }) => item)} />
                </>
              )
            }
          </Show>
        </section>
        <aside className={styles.side}>
          <AdminTools dashboard={dashboard} hasClasses={week.value?.overview.summary.num_classes !== 0} />
        </aside>
      </div>
    </div>
  );
});
