/*
 * Asks for the first and last day of an audit and closes with them as text. The initial dates, or
 * the usual week without them, become Dayjs values in state; each change is checked again by
 * dateRangeError during rendering, and the button works only for a complete range without an
 * error. Leaving by the close button dismisses the dialog without a range.
 */
import type { Dayjs } from "dayjs";
import { useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { dayjs, useText } from "../../strings";
import {
  AUDIT_DATE_FORMAT,
  AUDIT_MAX_RANGE_DAYS,
  dateRangeError,
  readDateRange,
  type DateRange,
} from "./date_range";
import styles from "./date_range_dialog.module.css";

interface DateRangeDialogProps {
  dialog: OpenDialog<DateRange>;
  initialStartDate?: string;
  initialEndDate?: string;
}

export default function DateRangeDialog({ dialog, initialStartDate, initialEndDate }: DateRangeDialogProps) {
  const t = useText("messaging");
  // Either day can become undefined, because a picker can be emptied. The initial range is read
  // once, so later changes of the props have no effect.
  const [{ start, end }, setRange] = useState<{ start?: Dayjs; end?: Dayjs }>(() =>
    readDateRange({ startDate: initialStartDate, endDate: initialEndDate }),
  );
  // Decides only the wording when the days are in the wrong order, so that the message speaks of
  // the date just touched.
  const [changed, setChanged] = useState<"start" | "end">("start");
  // Undefined as soon as one day is missing. Then no error is shown, but the button is disabled.
  const range = start && end && { start, end };
  // From 1 March, 31 March is still accepted, being 30 days later; 1 April is too far.
  const error = range && dateRangeError(start, end, changed);

  const view = ({ start: first, end: last }: NonNullable<typeof range>) =>
    dialog.close({ startDate: first.format(AUDIT_DATE_FORMAT), endDate: last.format(AUDIT_DATE_FORMAT) });

  return (
    <>
      <ModalHeader title={t("messaging:audit.selectAuditDateRange")}>
        <CloseButton instrument="closeAuditMessagesDateRange" onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        <p className={styles.words}>{t("messaging:audit.featureForViewingMessagesInYourSchool")}</p>
        <p className={styles.words}>
          {t("messaging:audit.selectAuditDateRangePrompt", { count: AUDIT_MAX_RANGE_DAYS })}
        </p>
        {error && <Alert severity="error">{error}</Alert>}
        <div className={styles.dates}>
          {(["start", "end"] as const).map((name) => (
            <KeyboardDatePicker
              key={name}
              label={t(`messaging:audit.${name}Date`)}
              fullWidth
              disableFuture
              value={{ start, end }[name]?.toDate()}
              onChange={(date) => {
                // Cut to the start of the day, because dateRangeError compares moments: a time of
                // day left in one date could make equal days look out of order. The computed key
                // replaces only the date that changed.
                setRange({ start, end, [name]: date ? dayjs(date).startOf("day") : undefined });
                setChanged(name);
              }}
            />
          ))}
        </div>
      </DialogContent>
      <DialogActions className={styles.actions}>
        <Button
          variant="contained"
          size="large"
          disabled={!range || error !== undefined}
          instrument="confirmAuditMessagesDateRange"
          testId=":audit-messages-confirm-btn"
          onClick={() => range && view(range)}
        >
          {t("messaging:audit.auditMessages")}
        </Button>
      </DialogActions>
    </>
  );
}
