/*
 * Ends the old classes of a school or a whole district in bulk, up to a day picked in the dialog.
 * The scope decides which texts show, which endpoint is called and whether class dates are loaded
 * first. Those dates serve only to count a school's classes for the question; the request itself
 * carries just the scope's id and the end time. The picked day lives in component state and also
 * in a module variable, which outlasts the dialog.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { get, post } from "../../core/api/request";
import { useLoaded } from "../../core/store/use_loaded";
import { clearWithUser } from "../../core/store/user_data";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { KeyboardDatePicker } from "../../design/inputs/date_pickers";
import { dayjs, t } from "../../strings";
import type { Scope } from "./dialogs";
import styles from "./district.module.css";

interface ArchiveClassesProps {
  dialog: OpenDialog<void>;
  scope: Scope;
}

/** A day that somebody has chosen stays for their next visit to the dialog. */
let chosen: { place: string; end: Date | null } | undefined;
// Without this, a day picked by one user would still be the starting value for the next one on the
// same page.
clearWithUser({ clearUserData: () => (chosen = undefined) });

type ClassDates = { create_date: number }[];

/** At the end of a school year: all classes from before a day end at once. */
export default observer(function ArchiveClassesDialog({ dialog, scope }: ArchiveClassesProps) {
  const isSchool = "orgId" in scope;
  const texts = isSchool ? "org" : "district";
  // A district's classes are too many to be counted first.
  const dates = useLoaded<ClassDates>(async () =>
    isSchool
      ? (await get<{ classes: ClassDates }>("/api/org/get_class_dates", { org_id: scope.orgId })).classes
      : [],
  );
  const place = isSchool ? scope.orgId : scope.districtId;
  // A remembered day counts only for the same school or district. A remembered null counts too, so
  // a cleared field comes back empty and not as the default of three months ago.
  const [end, setEnd] = useState(() =>
    chosen?.place === place ? chosen.end : dayjs().subtract(3, "month").toDate(),
  );
  const choose = (day: Date | null) => {
    chosen = { place, end: day };
    setEnd(day);
  };
  // An invalid date has NaN for its time, and NaN compares as false, so the button stays disabled
  // for it just as it does for null.
  const isPast = end !== null && end.getTime() <= Date.now();

  const archive = async () => {
    if (!end) return;
    // JavaScript counts in milliseconds, the class dates and the request in seconds:
    // 1,700,000,000,000 becomes 1,700,000,000.
    const end_timestamp = end.getTime() / 1000;
    // The comparison is strict: with an end of 1000, classes created at 998 and 999 count, and one
    // created at 1000 does not.
    const count = dates.value?.filter(({ create_date }) => create_date < end_timestamp).length ?? 0;
    // For a district the list is always empty, so a count of zero means something only for a
    // school.
    if (isSchool && !count) {
      await tell({ title: "No classes from before this day are left to archive." });
      return;
    }
    const isSure = await ask({
      title: isSchool
        ? t("bulkArchiveClasses:bulkArchiveModal.org.confirmationMessage", { count })
        : t("bulkArchiveClasses:bulkArchiveModal.district.confirmationMessage", {
            created_date: dayjs(end).format("L"),
          }),
      ok: t("bulkArchiveClasses:bulkArchiveModal.confirmationCta"),
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    const params = {
      ...(isSchool ? { org_id: scope.orgId } : { district_id: scope.districtId }),
      end_timestamp,
    };
    trackScreenEvent(`clicked${isSchool ? "Org" : "District"}BulkArchiveOldClasses`, "", params);
    const path = isSchool ? "/api/org/bulk_archive_classes" : "/api/district/bulk_archive_classes";
    const saving = post(path, null, { query: params });
    // A falsy result ends here with the dialog still open and the day still picked, so the user
    // can try again.
    if (!(await orTell(withSpinner(null, saving)))) return;
    dialog.dismiss();
    await tell({
      title: t("bulkArchiveClasses:bulkArchiveModal.successModalTitle"),
      message: t("bulkArchiveClasses:bulkArchiveModal.successModalMessage"),
      testId: ":archive-classes-ok-btn",
    });
  };

  return (
    <>
      <ModalHeader title={t(`bulkArchiveClasses:bulkArchiveModal.${texts}.title`)}>
        <CloseButton
          id="bulk-archive-classes-close-modal"
          instrument="clickCloseButton"
          onClick={() => dialog.dismiss()}
        />
      </ModalHeader>
      <DialogContent className={styles.page} data-testid="bulk-archive-classes-modal-content">
        <Show loaded={dates}>
          {() => (
            <>
              <p>{t(`bulkArchiveClasses:bulkArchiveModal.${texts}.blurb1`)}</p>
              <KeyboardDatePicker
                label={t("bulkArchiveClasses:bulkArchiveModal.blurb2")}
                testId=":bulk-archive-classes-date-picker"
                disableFuture
                value={end}
                // Classes made on the morning of a chosen day stay.
                onChange={(date) => choose(date && dayjs(date).startOf("day").toDate())}
              />
            </>
          )}
        </Show>
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          testId=":bulk-archive-classes-archive-cta"
          instrument="bulkArchiveClassesCtaClicked"
          disabled={!dates.value || !isPast}
          onClick={() => void archive()}
        >
          {t("bulkArchiveClasses:bulkArchiveModal.cta")}
        </Button>
      </DialogActions>
    </>
  );
});
