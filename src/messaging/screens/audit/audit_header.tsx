/*
 * Shows whose messages are audited and for which days, with a button to choose other days. The
 * name comes from messagingAudit, the type and dates from the props. A new range goes to the
 * caller, and the header shows it once it returns through the props.
 */
import { observer } from "mobx-react-lite";
import { Button } from "../../../design/core/button";
import { dayjs, t } from "../../../strings";
import type { DateRange } from "../../audit/date_range";
import { openAuditDateRange } from "../../audit/dialogs";
import { messagingAudit } from "../../audit/messaging_audit";
import styles from "./audit_screen.module.css";

/**
 * Either date may be missing, and then the header calls the range invalid instead of formatting
 * it.
 */
interface AuditHeaderProps extends Partial<DateRange> {
  auditType?: string;
  onSelectDateRange: (range: DateRange) => void;
}

/**
 * "L" is the short date of the locale: 01/31/2023 in American English.
 */
const format = (date: string) => dayjs(date).format("L");

/** Whose messages one reads, and of which days. */
export const AuditHeader = observer(function AuditHeader(props: AuditHeaderProps) {
  const { auditType, startDate, endDate, onSelectDateRange } = props;
  const { targetName } = messagingAudit;
  const change = async () => {
    // The dialog starts with the days now shown. If it ends without a range, nothing changes.
    const range = await openAuditDateRange({ initialStartDate: startDate, initialEndDate: endDate }).result;
    if (range) onSelectDateRange(range);
  };
  // The heading stays empty until the name is known. Any type but "class" is worded as a person,
  // as in readAuditScope.
  return (
    <header className={styles.header}>
      <h1 className={styles.title}>
        {targetName &&
          (auditType === "class"
            ? t("messaging:audit.auditingMessagesFor", { auditClassName: targetName })
            : t("messaging:audit.auditingMessagesAs", { auditPersonName: targetName }))}
      </h1>
      <div className={styles.dates}>
        {startDate && endDate
          ? t("messaging:audit.dateRange", { startDate: format(startDate), endDate: format(endDate) })
          : t("messaging:audit.invalidDateRange")}
        <Button
          variant="contained"
          className={styles.change}
          instrument="changeMessagingAuditDateRange"
          testId=":change-audit-date-range-btn"
          onClick={() => void change()}
        >
          {t("messaging:audit.changeDates")}
        </Button>
      </div>
    </header>
  );
});
