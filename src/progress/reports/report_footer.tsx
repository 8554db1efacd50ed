/*
 * Renders the two ways in which a finished report leaves the dialog: a message button for the
 * family and a copy button. Both texts arrive ready-made as props, so nothing is composed here.
 * The message button needs both a text for families and its flag; the copy button is drawn in any
 * case, though it can be disabled.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { flagStore } from "../../core/flags/flag_store";
import type { StudentRecord } from "../../core/records/class_info";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Snackbar } from "../../design/core/snackbar";
import { copyText } from "../../design/dialogs/copy_text";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Copy } from "../../design/icons/copy";
import { MessageFamilyButton } from "../../messaging";
import { t } from "../../strings";
import type { ProgressDashboardController } from "../dashboard/dashboard_controller";
import styles from "./report.module.css";

interface ReportFooterProps {
  dialog: OpenDialog;
  controller: ProgressDashboardController;
  student: StudentRecord;
  /**
   * Set while the columns load and plainTextReport is still empty; it reaches both buttons.
   */
  disabled?: boolean;
  /**
   * The full version for the teacher, which may hold entries that reportForMessaging leaves out.
   */
  plainTextReport: string;
  /** Where there is nothing for families, nobody writes to them. */
  reportForMessaging?: string;
}

/**
 * Given to the snackbar as its delay before hiding, after which onClose resets isCopied.
 */
const COPIED_MILLISECONDS = 2000;

/** Passes a report on: to the family, or to wherever somebody pastes it. */
export const ReportFooter = observer(function ReportFooter(props: ReportFooterProps) {
  const { dialog, controller, student, disabled, plainTextReport, reportForMessaging } = props;
  // Takes the result of copyText, so the confirmation opens only when that resolves to true.
  const [isCopied, setCopied] = useState(false);
  return (
    <footer className={styles.footer}>
      {reportForMessaging && flagStore.isOn("messaging-shortcut-from-progress") && (
        <MessageFamilyButton
          classId={controller.classId}
          familyIds={student.parent_ids ?? []}
          disabled={disabled}
          onInviteFamily={() => {
            // Inviting goes on outside this report, so the dialog is dismissed before the
            // controller takes over.
            dialog.dismiss();
            controller.inviteFamilies();
          }}
          text={t("progressDashboard:sendToFamilyStudentReportButton")}
          message={reportForMessaging}
        />
      )}
      <Button
        variant="outlined"
        startIcon={<Copy size={20} />}
        instrument="copyStudentReport"
        testId=":copy-student-report"
        disabled={disabled}
        onClick={() => void copyText(plainTextReport).then(setCopied)}
      >
        {t("progressDashboard:copyStudentReportButton")}
      </Button>
      <Snackbar open={isCopied} autoHideDuration={COPIED_MILLISECONDS} onClose={() => setCopied(false)}>
        <Alert variant="filled">{t("progressDashboard:progressReportCopied")}</Alert>
      </Snackbar>
    </footer>
  );
});
