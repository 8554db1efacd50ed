/*
 * Supplies the pieces of the recipient field: a chip for one recipient, a one-line summary of
 * them, and the buttons that act on the whole selection. The pieces hold no state of their own;
 * labels, recipients and the active state come in as properties. The chip is built from Combobox
 * parts and has to be rendered inside a Combobox, which carries out the removal.
 */
import { Combobox } from "@base-ui/react/combobox";
import { useEventTracking } from "../../../core/tracking/tracking_context";
import { Button } from "../../../design/core/button";
import { dropSecondPress } from "../../../design/gestures/second_press";
import { Close } from "../../../design/icons/close";
import { t } from "../../../strings";
import { AddClassesButton } from "./add_classes_button";
import { FittingItems } from "./fitting_items";
import styles from "./recipient_search_input.module.css";

/** Somebody, or a class, among the recipients. */
export function RecipientChip({ label, removal }: { label: string; removal: Record<string, string> }) {
  // The removal record is sent as the details of the tracking event; it does not decide who is
  // removed.
  const { trackEvent } = useEventTracking();
  return (
    <Combobox.Chip className={styles.chip}>
      <span dir="auto" className={styles.chipLabel}>
        {label}
      </span>
      <Combobox.ChipRemove
        aria-label={t("messaging:removeAudience.confirmationButtonPerson", { removalName: label })}
        className={styles.remove}
        onClick={() => {
          // The next one moves into its place.
          dropSecondPress();
          // This handler only reports the press; taking the recipient out is the work of
          // ChipRemove.
          trackEvent("removeToMember", removal);
        }}
      >
        <Close size={16} />
      </Combobox.ChipRemove>
    </Combobox.Chip>
  );
}

/** On one line, while nobody works on them. */
export function RecipientSummary({ labels }: { labels: readonly string[] }) {
  // FittingItems also calls more without a number, for a hidden copy that it measures. That copy
  // counts all but one, the largest number needed: of 5 labels with 2 shown the button says 3, the
  // copy 4. It gets no test id, so a test finds one button.
  return (
    <span data-testid=":truncated-chips" className={styles.summary}>
      <FittingItems
        items={labels}
        more={(shown) => (
          <>
            {/* The first may end in its own. */}
            {shown !== 1 && t("common:ellipsis")}{" "}
            <Button
              variant="outlined"
              size="small"
              testId={shown === undefined ? undefined : ":see-all-draft-recipients-btn"}
              instrument="seeAllDraftRecipients"
            >
              {t("messaging:searchBar.andMore", { count: labels.length - (shown ?? 1) })}
            </Button>
          </>
        )}
      />
    </span>
  );
}

interface EndAdornmentProps {
  resetRecipients: () => void;
  /**
   * Left out for those who may not choose classes; AddClassesButton then renders nothing.
   */
  openAddClassesDialog?: () => void;
  hasRecipients: boolean;
  isActive: boolean;
}

/** What one can do with all of them. */
export function EndAdornment({
  hasRecipients,
  isActive,
  resetRecipients,
  openAddClassesDialog,
}: EndAdornmentProps) {
  // Checked before isActive, so an empty field offers the classes even while nobody works in it.
  if (!hasRecipients) return <AddClassesButton onClick={openAddClassesDialog} />;
  // With recipients chosen, the bar waits until the field is active.
  if (!isActive) return null;
  return (
    <div className={styles.bar}>
      <Button instrument="clearAllRecipients" testId=":clear-all-recipients-btn" onClick={resetRecipients}>
        {t("messaging:searchBar.clearAll")}
      </Button>
      <AddClassesButton onClick={openAddClassesDialog} />
    </div>
  );
}
