/*
 * Shows the report of one student in a dialog and picks its form from the controller's progress:
 * placeholders while loading, then skills or activities. Both forms work out their data and texts
 * while rendering and store nothing. Each has two texts, a full one for copying and one narrowed
 * for families, and hands them to the footer. Where there is nothing to report, a short notice
 * replaces list and footer.
 */
import { observer } from "mobx-react-lite";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { StudentRecord } from "../../core/records/class_info";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import { ApprovalSummaryList } from "../marks/approval_summary_list";
import { ActivityStateChip } from "../marks/activity_state_chip";
import { ApprovalStatusIcon, STATUSES } from "../marks/statuses";
import { skillName } from "../skills/cards";
import { activityLink, buildActivityReport, FOR_FAMILIES } from "./activity_report";
import { getItemAppLink } from "./links";
import styles from "./report.module.css";
import { ReportFooter } from "./report_footer";
import { ReportHeader, ReportListItem, ReportPlaceholders } from "./report_parts";
import { countOf, findShownSkills, forFamilies, writeSkillReport } from "./skill_report";

interface StudentReportProps {
  dialog: OpenDialog;
  controller: ProgressDashboardController;
  student: StudentRecord;
}

/** One student over the days and with the filters of the grid, which it follows. */
export default observer(function StudentReport(props: StudentReportProps) {
  const { dialog, controller, student } = props;
  // Read from the controller inside an observer and not passed in when the dialog opens, so an
  // open report can follow when loading ends or the kind changes.
  const { isLoading, kind } = controller.progress;
  // No text can be written before the columns are there, so the footer is drawn disabled with an
  // empty one. It also gets no reportForMessaging, which keeps the message button away.
  if (isLoading) {
    return (
      <div className={styles.report}>
        <ReportHeader student={student} onClose={() => dialog.dismiss()} />
        <ReportPlaceholders />
        <ReportFooter {...props} disabled plainTextReport="" />
      </div>
    );
  }
  return (
    <div className={styles.report}>
      {kind === "skills" ? <SkillsReport {...props} /> : <ActivitiesReport {...props} />}
    </div>
  );
});

/**
 * Builds the report twice from the same arguments: in full for the screen and the copy button,
 * then with FOR_FAMILIES, of which only the count and the text are used.
 */
const ActivitiesReport = observer(function ActivitiesReport(props: StudentReportProps) {
  const { dialog, controller, student } = props;
  const { progress, colorScheme } = controller;
  // The last entry is the rating scale: five colors, indexed from 0 to 4, mean at most 4 stars. As
  // a const tuple, the arguments can be spread into both calls with their types intact.
  const about = [student, progress.activities, colorScheme.length - 1] as const;
  const report = buildActivityReport(...about);
  // Returning here also spares the family version, which could only be narrower.
  if (!report.assignedCount) return <NoPosts {...props} />;
  // The map may have no entry for APPROVED; the header reads that as 0, for example 0 of 5
  // completed.
  const { countByApprovalStatus, assignedCount, activitiesByStatus, plainTextReport } = report;
  // This one can be empty while the teacher's is not, for example when the only activity waits for
  // approval. The footer then gets undefined and leaves out the message button.
  const forFamily = buildActivityReport(...about, FOR_FAMILIES);
  // Each status in activitiesByStatus needs an entry in STATUSES, since the heading reads it
  // without a check. Published is the normal state and gets no chip.
  return (
    <>
      <ReportHeader
        student={student}
        onClose={() => dialog.dismiss()}
        summaryText={t("progressDashboard:completedActivitiesCount", {
          completedCount: countByApprovalStatus.get(APPROVAL_STATUS.APPROVED) ?? 0,
          totalCount: assignedCount,
        })}
        summary={<ApprovalSummaryList countByApprovalStatus={countByApprovalStatus} />}
      />
      <div className={styles.body}>
        {[...activitiesByStatus].map(([status, activities]) => (
          <section key={String(status)}>
            <h3 className={styles.section}>
              <ApprovalStatusIcon approvalStatus={status} includeTitleAccess={false} />
              {t(STATUSES.get(status)!.count as "progressDashboard:doneCount", { count: activities.length })}
            </h3>
            <ul className={styles.items}>
              {activities.map(({ activity, response }) => (
                <ReportListItem
                  key={activity.prompt_id}
                  title={activity.name}
                  chip={
                    activity.state !== "published" && (
                      <ActivityStateChip size="small" state={activity.state} />
                    )
                  }
                  timestamp={activity.publish_date}
                  score={response.score}
                  colors={colorScheme}
                  link={activityLink({ activity, response })}
                />
              ))}
            </ul>
          </section>
        ))}
      </div>
      <ReportFooter
        {...props}
        plainTextReport={plainTextReport}
        reportForMessaging={forFamily.assignedCount ? forFamily.plainTextReport : undefined}
      />
    </>
  );
});

/**
 * Unlike the report on activities, this one has no totals in its header, and its sections are
 * skills instead of statuses.
 */
const SkillsReport = observer(function SkillsReport(props: StudentReportProps) {
  const { dialog, controller, student } = props;
  const { progress, colorScheme } = controller;
  // Skills without a post by this student are already gone here, so each section has at least one
  // row.
  const shown = findShownSkills(student.person_id, progress.skills);
  if (!shown.length) return <NoPosts {...props} />;
  // Both texts share the name and the rating scale and differ only in the skills: all that are
  // shown for copying, those left by forFamilies for the message.
  const write = (skills: typeof shown) =>
    writeSkillReport(student.display_name, skills, colorScheme.length - 1);
  // When every post is for teachers, the family text is empty and || turns it into undefined, so
  // the footer shows no message button.
  return (
    <>
      <ReportHeader student={student} onClose={() => dialog.dismiss()} />
      <div className={styles.body}>
        {shown.map((one) => (
          <section key={one.skill.id}>
            <h3 className={styles.section} dir="auto">
              {skillName(one.skill)} {countOf(one)}
            </h3>
            <ul className={styles.items}>
              {one.posts.map((post) => (
                <ReportListItem
                  key={post.item_id}
                  title={post.in_response_to_prompt_name}
                  timestamp={post.create_date}
                  score={post.score}
                  colors={colorScheme}
                  link={getItemAppLink(post.item_id)}
                />
              ))}
            </ul>
          </section>
        ))}
      </div>
      <ReportFooter
        {...props}
        plainTextReport={write(shown)}
        reportForMessaging={write(forFamilies(shown)) || undefined}
      />
    </>
  );
});

/**
 * Serves both kinds of report. The header stays, so the dialog can still be closed, but without a
 * footer there is nothing to copy or send.
 */
function NoPosts({ dialog, student }: StudentReportProps) {
  return (
    <>
      <ReportHeader student={student} onClose={() => dialog.dismiss()} />
      <p className={styles.empty}>{t("progressDashboard:noSkillsForFilters")}</p>
    </>
  );
}
