/*
 * Shows what an import would do before it is begun: counts, a list of errors, warnings and
 * changes, and the boxes to tick. Until updater.preview is there, PreviewStep draws a spinner.
 * After that, entriesOf flattens the preview into a single array of titles and lines, as the
 * virtual list takes one array, and drawEntry turns each entry in sight into markup. Confirmation
 * writes its ticks straight to the updater, and no import is started from here.
 */
import { observer } from "mobx-react-lite";
import { useMemo, useState } from "react";
import { Virtuoso } from "react-virtuoso";
import { flagStore } from "../../core/flags/flag_store";
import {
  UNREADABLE_CSV,
  type BulkUpdateArtifact,
  type BulkUpdateDetail,
  type SchoolLinks,
} from "../../core/records/bulk_update";
import { Checkbox } from "../../design/core/checkbox";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { joinClasses } from "../../design/core/join_classes";
import { Check } from "../../design/icons/check";
import { ErrorFilled } from "../../design/icons/error_filled";
import { Info } from "../../design/icons/info";
import { Warning } from "../../design/icons/warning";
import { formatAmount, t } from "../../strings";
import { pluralOf } from "./labels";
import type { Updater } from "./updater";
import styles from "./updater.module.css";

/** All that an import would do. Large files have thousands of lines, of which only those in sight are drawn. */
export const PreviewStep = observer(function PreviewStep({ updater }: { updater: Updater }) {
  const { preview, isUnreadable } = updater;
  // State rather than a ref, because Virtuoso needs the element itself as its scroll parent. It is
  // null in the first render; setting it causes another one, in which the list appears.
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  // Keeps the same array between renders, so a file with thousands of lines is flattened again
  // only when the preview or its readability changes.
  const entries = useMemo(() => (preview ? entriesOf(preview, isUnreadable) : []), [preview, isUnreadable]);
  return (
    <DialogContent className={joinClasses(styles.content, styles.preview)} ref={setScroller}>
      {preview ? (
        <>
          <h3>{t("bulkUpdate:previewChanges")}</h3>
          <Summary updater={updater} preview={preview} />
          {scroller && (
            <Virtuoso
              customScrollParent={scroller}
              data={entries}
              itemContent={(_, entry) => drawEntry(entry)}
              increaseViewportBy={300}
            />
          )}
          <Confirmation updater={updater} />
        </>
      ) : (
        <CircularProgress />
      )}
    </DialogContent>
  );
});

function Summary({ updater: { type }, preview }: { updater: Updater; preview: BulkUpdateArtifact }) {
  const { counts, updates } = preview;
  const label = pluralOf(type);
  // A count may be undefined; it is drawn as 0 by the default further down.
  const rows: [icon: "error" | "warning" | "check", text: string, count: number | undefined][] = [
    ["error", "Data errors", counts.error],
    // They are listed beside the changes, or not at all.
    ["warning", "Data warnings", updates?.details?.length ? counts.warnings : 0],
    ["check", `Updated ${label}`, counts.updated],
    ["check", `Created ${label}`, counts.created],
    ["check", `Archived ${label}`, counts.deleted],
  ];
  // Only classes have these two rows. They are counted from the lists themselves, and a missing
  // list gives 0.
  if (type === "class") {
    rows.push(["check", "Reassigned students", updates?.reassigned_students?.length]);
    rows.push(["check", "Reassigned teachers", updates?.reassigned_teachers?.length]);
  }
  // Rows with a count of 0 stay in the table, but their icon takes the "none" class instead of its
  // own. The text serves as key, so no two rows may share one.
  return (
    <table className={styles.summary}>
      <tbody>
        {rows.map(([icon, text, count = 0]) => (
          <tr key={text}>
            <th scope="row">
              <span className={count ? styles[icon] : styles.none}>{ICONS[icon]}</span>
              {text}
            </th>
            <td>{formatAmount(count)}</td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}

/**
 * Summary stands above this constant and may still use it, as it reads it only when rendering,
 * after the module has been evaluated.
 */
const ICONS = {
  error: <ErrorFilled size={20} />,
  warning: <Warning size={20} />,
  check: <Check size={20} />,
};

interface Line {
  /**
   * "info" has no entry in ICONS, so drawEntry draws that icon separately.
   */
  icon: keyof typeof ICONS | "info";
  /** Every second one. */
  isShaded: boolean;
  detail: BulkUpdateDetail;
}

/** A line, the title of a list, or why there are none. */
type Entry = Line | { title: string; note?: string } | { unreadable: string };

/**
 * Puts errors first, then the title of the changes, then warnings and the changes themselves. With
 * 1 error, 2 warnings and 3 changes that makes 8 entries: title, error, title, 2 warnings, 3
 * changes.
 */
function entriesOf({ errors, warnings, updates }: BulkUpdateArtifact, isUnreadable: boolean): Entry[] {
  const faults = errors.details ?? [];
  const changes = updates?.details ?? [];
  // Warnings are dropped when there are no changes, by the same condition as the warning count in
  // Summary. The two must stay alike, or the count would speak of lines that aren't listed.
  const hints = changes.length ? (warnings.details ?? []) : [];
  const line = (icon: Line["icon"], index: number, detail: BulkUpdateDetail): Line => ({
    icon,
    isShaded: index % 2 === 0,
    detail,
  });
  // An unreadable file shows its reason and nothing else. isUnreadable must imply at least one
  // error detail, as the first is read without a check; its marker is cut off to leave the plain
  // reason.
  if (isUnreadable) return [{ unreadable: faults[0]!.message.replace(`${UNREADABLE_CSV}: `, "") }];
  const entries: Entry[] = [];
  if (faults.length) {
    entries.push({ title: t("bulkUpdate:dataErrors"), note: t("bulkUpdate:notUpdatingAffectedAreas") });
    for (const [index, fault] of faults.entries()) entries.push(line("error", index, fault));
  }
  if (changes.length) entries.push({ title: t("bulkUpdate:pendingChanges") });
  for (const [index, hint] of hints.entries()) entries.push(line("warning", index, hint));
  // The index runs on from the warnings, so the shading alternates across both. After 2 warnings,
  // the changes have indexes 2, 3 and 4: shaded, plain, shaded.
  for (const [index, change] of changes.entries()) entries.push(line("check", hints.length + index, change));
  // Reached with an empty list only if there are neither errors nor changes; the line keeps the
  // list from being blank.
  if (!entries.length) entries.push(line("info", 0, { message: t("bulkUpdate:noChangesDetected") }));
  return entries;
}

/**
 * Tells the kinds of entry apart by their properties. A Line must therefore never gain a "title"
 * or "unreadable", or it would be drawn as the wrong kind.
 */
function drawEntry(entry: Entry) {
  if ("title" in entry) {
    return (
      <div className={styles.listHeader}>
        <h4>{entry.title}</h4>
        {entry.note && <p>{entry.note}</p>}
      </div>
    );
  }
  if ("unreadable" in entry) return <UnreadableFile reason={entry.unreadable} />;
  const { icon, isShaded, detail } = entry;
  return (
    <div className={joinClasses(styles.line, isShaded && styles.shaded)}>
      <span className={styles[icon]}>{icon === "info" ? <Info size={20} /> : ICONS[icon]}</span>
      <span dir="auto">{wordsOf(detail, icon)}</span>
    </div>
  );
}

/** A message with the place that it speaks of. That of a change begins with the name of what changes. */
function wordsOf(
  { row, field, object_name, warning_message, message }: BulkUpdateDetail,
  icon: Line["icon"],
) {
  // For an error in row 4 with the field "email" and the message "missing", this gives "[row 4]
  // email: missing". The row is compared with undefined, so a row 0 would be shown too.
  const subject = icon === "check" ? object_name : field;
  return (
    <>
      {row !== undefined && `[row ${row}] `}
      {(subject || icon === "check") && `${subject ?? ""}: `}
      {warning_message && <strong>{warning_message} </strong>}
      {message}
    </>
  );
}

const UnreadableFile = observer(function UnreadableFile({ reason }: { reason: string }) {
  const links = flagStore.value("org-dashboard-links") as Partial<SchoolLinks> | undefined;
  const { invalidCsvSupportLink, supportEmail } = links ?? {};
  return (
    <div className={joinClasses(styles.line, styles.shaded)}>
      <span className={styles.error}>{ICONS.error}</span>
      <div>
        <p>
          {t("bulkUpdate:unableToReadCsv")}{" "}
          <Link href={invalidCsvSupportLink} target="_blank">
            {t("bulkUpdate:instructions")}
          </Link>{" "}
          {t("bulkUpdate:forHelp")} <Link href={`mailto:${supportEmail}`}>{supportEmail}.</Link>
        </p>
        <p dir="auto">{reason}</p>
      </div>
    </div>
  );
});

/**
 * The two boxes appear independently of each other. Their values live on the updater, not in this
 * component, so they outlast it when the step is unmounted.
 */
const Confirmation = observer(function Confirmation({ updater }: { updater: Updater }) {
  const { type, options, canConfirm, offersMails } = updater;
  return (
    <div className={styles.confirmation}>
      {canConfirm && (
        <Checkbox
          checked={updater.isConfirmed}
          onChange={(_, checked) => (updater.isConfirmed = checked)}
          label={
            <strong>
              {t("bulkUpdate:previewConfirmationText", {
                modelNamePlural: pluralOf(type),
                orgName: options.orgName,
              })}
            </strong>
          }
        />
      )}
      {offersMails && (
        <Checkbox
          checked={updater.mailsTeachers}
          onChange={(_, checked) => (updater.mailsTeachers = checked)}
          label={
            <span>
              <strong>{t("bulkUpdate:sendTeachersActivationEmailsPrimary")}</strong>
              <br />
              {t("bulkUpdate:sendTeachersActivationEmailsSecondary")}
            </span>
          }
        />
      )}
    </div>
  );
});
