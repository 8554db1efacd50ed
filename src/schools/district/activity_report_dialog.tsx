/*
 * Lets an administrator ask for a student activity report on a school or a district, which arrives
 * by mail. The scope decides the path, the id that is sent and the words on show. Pressing the
 * button runs send under the guard of useOneAtATime, and a progress circle stands in for the
 * content meanwhile. The dialog closes whatever the outcome; after a success a message follows
 * that tells where to look for the mail.
 */
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { accountStore } from "../../core/account/account_store";
import { getOnce } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { secondsEastOfUtc } from "../../core/utils/time_zone";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import type { Scope } from "./dialogs";
import styles from "./district.module.css";

interface ActivityReportProps {
  dialog: OpenDialog<void>;
  scope: Scope;
}

/** Sends the work of the last seven days by mail, as tables. */
export default function ActivityReportDialog({ dialog, scope }: ActivityReportProps) {
  const sending = useOneAtATime();
  // A scope is told apart by its key: with an orgId it is a school, otherwise its districtId is
  // used.
  const isSchool = "orgId" in scope;
  const place = isSchool ? "school" : "district";

  const send = async () => {
    // The offset goes out in minutes and is positive east of UTC: 7200 seconds become 120, and
    // -18000 become -300.
    const params = {
      ...(isSchool ? { org_id: scope.orgId } : { district_id: scope.districtId }),
      utc_offset_minutes: secondsEastOfUtc() / 60,
    };
    const path = isSchool
      ? "/api/org/send_student_activity_email"
      : "/api/district/send_student_activity_email";
    const request = getOnce(path, params);
    // This logs on a side branch. The request itself still rejects, so orTell below gets the same
    // failure to deal with.
    request.catch((error: unknown) =>
      loggingService.error("Error requesting student activity report", { error }),
    );
    const isSent = await orTell(request);
    // Comes before the check, so a failure closes the dialog too, and another try means opening it
    // again.
    dialog.dismiss();
    // A falsy answer counts as unsent; going on would promise a mail that nobody has ordered.
    if (!isSent) return;
    // Waits until the dialog has closed, so that the message doesn't open while it is still there.
    await dialog.closed;
    await tell({
      title: "Check Your Email in a Bit",
      message: `Depending on the size of your ${place}, it may take\nup to an hour to generate your Student Activity Report.\n\nWhen it is ready, we will send an email to\n${accountStore.getEmail() ?? ""}\nwith a secure link to download the CSVs.`,
      testId: ":requested-student-activity-report-ok-button",
    });
  };

  // The button is gone while the request runs, so it can't be pressed a second time.
  if (sending.isBusy) {
    return (
      <DialogContent className={styles.waiting}>
        <CircularProgress aria-label="Loading" />
      </DialogContent>
    );
  }
  return (
    <>
      <ModalHeader title="Student Activity Report" />
      <DialogContent className={styles.page}>{isSchool ? <SchoolWords /> : <DistrictWords />}</DialogContent>
      <DialogActions>
        <Link href={HELP_CENTER_URLS.activityReport} target="_blank">
          Analytics FAQ
        </Link>
        <Button
          variant="contained"
          testId=":student-activity-report-send-button"
          onClick={() => void sending.run(send)}
        >
          Get Student Activity Report
        </Button>
      </DialogActions>
    </>
  );
}

/**
 * Promises two CSVs, one by student and one by class. The words have to match what the school's
 * request sends.
 */
function SchoolWords() {
  return (
    <>
      <p>
        Use this tool to generate a report of student activity at your school over the past 7 days. You’ll
        receive an email with two CSVs of data:
      </p>
      <h3>Report by Student</h3>
      <p>
        This report is for school leaders who want high level insights into how frequently Kivora is being
        used and the depth of engagement with Kivora across their school. This CSV file contains one row for
        each student at your school currently using Kivora Campus.
      </p>
      <h3>Report by Class</h3>
      <p>
        This report is for curriculum specialists who want a detailed understanding of student activity at the
        class level, including which assignments have been completed. This CSV file contains a row for each
        student for every class they attend.
      </p>
    </>
  );
}

/**
 * Promises a single CSV, by student. For details by class it points to the dashboard of one
 * school, where the report has both.
 */
function DistrictWords() {
  return (
    <>
      <p>
        Use this tool to generate a report of student activity at your district over the past 7 days. You’ll
        receive an email with a CSV of data:
      </p>
      <h3>Report by Student</h3>
      <p>
        This report is for district leaders who want high level insights into how frequently Kivora is being
        used and the depth of engagement with Kivora across their district. The CSV file contains one row for
        each student at your district currently using Kivora Campus and their activity over the past 7 days.
      </p>
      <h3>More Data About Class Activity</h3>
      <p>
        For principals or curriculum specialists looking for a more detailed understanding of student activity
        at the class level, including which assignments have been completed or not, please exit out of this
        screen, choose a specific school, and then click the &quot;Student Activity Report&quot; option in the
        Admin Tools section of the school dashboard.
      </p>
    </>
  );
}
