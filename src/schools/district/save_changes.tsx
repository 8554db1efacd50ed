/*
 * Walks a district's pending settings through a dialog with four states: review, saving, and then
 * saved or failed. Review lists the changes as they stood when the dialog opened, and only its
 * confirming button starts the save. The settings object does the request and answers with true or
 * false, which picks the closing page. The caller gets the dialog's handle back and can use it to
 * remove the dialog from outside.
 */
import { useState } from "react";
import { buildSettings } from "../../core/build_settings";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { Draft } from "../../design/icons/draft";
import { ErrorFilled } from "../../design/icons/error_filled";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { t, Trans } from "../../strings";
import type { DistrictSettings } from "./district_settings";
import styles from "./settings_screen.module.css";

/** Lists what will change for all schools before it does. */
export function openSaveChanges(settings: DistrictSettings): OpenDialog<void> {
  // Escape is switched off, so a key press cannot close the dialog halfway through a save; the
  // saving state shows no button either.
  return openDialog<void>((dialog) => <SaveChanges dialog={dialog} settings={settings} />, {
    name: "saveDistrictSettings",
    maxWidth: "sm",
    fullWidth: true,
    closesOnEscape: false,
  });
}

function SaveChanges({ dialog, settings }: { dialog: OpenDialog<void>; settings: DistrictSettings }) {
  // The state only moves forward. After a failure the dialog can just be closed, but the edits are
  // still in the settings object, so opening it anew lists them again.
  const [state, setState] = useState<"review" | "saving" | "saved" | "failed">("review");
  // They stay in sight when they are saved.
  const [changes] = useState(() => Object.entries(settings.choices.changes));

  const save = async () => {
    setState("saving");
    // A failed request comes back from settings.save as false and not as an exception, so the
    // spinner gives way to a result in that case too.
    setState((await settings.save()) ? "saved" : "failed");
  };

  if (state === "saving") {
    return (
      <DialogContent className={styles.saving}>
        <CircularProgress aria-label="Loading" />
      </DialogContent>
    );
  }
  // Saved and failed share one layout and differ in their texts and icon; the text keys are chosen
  // by the state.
  if (state !== "review") {
    const texts = state === "saved" ? "successfulContent" : "failureContent";
    return (
      <>
        <DialogTitle>{t(`districtWideSettings:saveChangesModal.${texts}.messaging.header`)}</DialogTitle>
        <DialogContent className={styles.saving}>
          {state === "saved" ? <GreenCheckCircleFilled size={64} /> : <ErrorFilled size={64} />}
          <p>
            <Trans
              i18nKey={
                state === "saved"
                  ? "districtWideSettings:saveChangesModal.successfulContent.messaging.blurb"
                  : "districtWideSettings:saveChangesModal.failureContent.messaging.blurb"
              }
              components={{ 0: <Link href={`mailto:support@${buildSettings.webDomain}`} /> }}
            />
          </p>
        </DialogContent>
        <DialogActions>
          <Button
            variant="contained"
            testId=":close-district-wide-settings-modal-btn"
            onClick={() => dialog.dismiss()}
          >
            {t(`districtWideSettings:saveChangesModal.${texts}.cta`)}
          </Button>
        </DialogActions>
      </>
    );
  }
  // Cancelling here only closes the dialog: nothing has been sent, and the edits stay pending on
  // the screen behind it.
  return (
    <>
      <DialogTitle>{t("districtWideSettings:saveChangesModal.title.messaging")}</DialogTitle>
      <DialogContent className={styles.review}>
        <p>{t("districtWideSettings:saveChangesModal.subheader.messaging")}</p>
        <h3>{t("districtWideSettings:saveChangesModal.pendingChangesBlurb")}</h3>
        <ul className={styles.list}>
          {changes.map(([setting, value]) => (
            <li key={setting}>
              <Draft size={20} />
              <span>
                <Trans i18nKey={textOf(setting, value)} defaults={setting} components={{ 0: <strong /> }} />
              </span>
            </li>
          ))}
        </ul>
      </DialogContent>
      <DialogActions>
        <Button
          variant="outlined"
          testId=":cancel-district-settings-changes-btn"
          onClick={() => dialog.dismiss()}
        >
          {t("districtWideSettings:saveChangesModal.cancelCta")}
        </Button>
        <Button variant="contained" testId=":save-district-settings-changes-btn" onClick={() => void save()}>
          {t("districtWideSettings:saveChangesModal.makeUpdatesCta")}
        </Button>
      </DialogActions>
    </>
  );
}

/** The text table names settings and values in camel case. */
function textOf(setting: string, value: string): string {
  // Lowercasing comes first, so that values in capitals work as well: a setting
  // "who_can_write_enum" with the value "ONLY_STAFF" gives "whoCanWrite" and "onlyStaff". The
  // suffix is removed before that, and only in lower case, as the replacement is case-sensitive.
  const [key, choice] = [setting.replace("_enum", ""), value].map((name) =>
    name.toLowerCase().replace(/_(\w)/g, (_, letter: string) => letter.toUpperCase()),
  );
  // A setting or value without an entry under this key is shown by its raw setting name, which the
  // list passes to Trans as the default text.
  return `districtWideSettings:saveChangesModal.${key}.${choice}`;
}
