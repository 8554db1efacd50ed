/*
 * Draws the step in which somebody gets a file to work on. The updater's type picks the layout
 * first, and its purpose matters only for types without a layout of their own. CurrentData leaves
 * the download to the updater, while Templates opens an address from the flag store and moves the
 * updater on to STEP.edit itself.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { flagStore } from "../../core/flags/flag_store";
import type { SchoolLinks } from "../../core/records/bulk_update";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { DialogContent } from "../../design/core/dialog";
import { Download } from "../../design/icons/download";
import { GoogleDrive } from "../../design/icons/google_drive";
import { t } from "../../strings";
import { pluralOf } from "./labels";
import { TabLinks } from "./tab_links";
import { STEP, type Updater } from "./updater";
import styles from "./updater.module.css";

/** Hands out the current data, or a blank file for what is new. */
export const DownloadStep = observer(function DownloadStep({ updater }: { updater: Updater }) {
  const { type, purpose } = updater;
  const modelNamePlural = pluralOf(type);
  // Classes and lesson restrictions are settled before purpose is read, so they get the current
  // data even if the purpose is "new".
  if (type === "class") {
    return (
      <DialogContent className={styles.content}>
        <strong>{t("bulkUpdate:beforeYouContinue")}</strong>
        <TabLinks updater={updater} />
        <p>{t("bulkUpdate:downloadCurrentClassToEditClass")}</p>
        <CurrentData updater={updater} variant="outlined" />
      </DialogContent>
    );
  }
  if (type === "lesson_restrictions") {
    return (
      <DialogContent className={styles.content}>
        <h3>{t("bulkUpdate:toEditLessonsSettings", { orgName: updater.options.orgName })}</h3>
        <CurrentData updater={updater} variant="contained" />
      </DialogContent>
    );
  }
  // Any purpose other than "new" falls through to the current data.
  if (purpose === "new") return <Templates updater={updater} />;
  return (
    <DialogContent className={styles.content}>
      <h3>{t("bulkUpdate:toEditExisting", { modelNamePlural, modelType: type })}</h3>
      <CurrentData updater={updater} variant="contained" />
    </DialogContent>
  );
});

/**
 * Shared by three layouts, which differ only in the button's variant and the words around it.
 */
function CurrentData({ updater, variant }: { updater: Updater; variant: "contained" | "outlined" }) {
  const { type } = updater;
  // Lives in this component, so the box is ticked again whenever the step is mounted anew.
  const [includesArchived, setIncludesArchived] = useState(true);
  // Types without the checkbox keep the initial true: for "lesson_restrictions" the click always
  // calls updater.download(true).
  const hasArchived = type === "class" || type === "student" || type === "skill";
  const isLessons = type === "lesson_restrictions";
  return (
    <>
      {hasArchived && (
        <Checkbox
          checked={includesArchived}
          onChange={(_, checked) => setIncludesArchived(checked)}
          label={t("bulkUpdate:includeArchivedInDownload", { modelNamePlural: pluralOf(type) })}
        />
      )}
      <Button
        variant={variant}
        color="primary"
        startIcon={<Download />}
        className={styles.capitalized}
        testId={isLessons ? ":download-current-model-settings-btn" : ":download-current-model-data-btn"}
        onClick={() => updater.download(includesArchived)}
      >
        {isLessons
          ? t("bulkUpdate:downloadCurrentModelSettings", { modelType: pluralOf(type) })
          : t("bulkUpdate:downloadCurrentModelData", { modelType: type })}
      </Button>
    </>
  );
}

const Templates = observer(function Templates({ updater }: { updater: Updater }) {
  const { type, options } = updater;
  // The cast is not checked at run time, and Partial admits that either list of templates may be
  // absent. Hence the optional chaining in the click handlers and the default in open.
  const links = flagStore.value("org-dashboard-links") as Partial<SchoolLinks> | undefined;
  // Both buttons come through here and differ only in the list they pass; the updater's type then
  // picks the address from it.
  const open = (templates: Partial<SchoolLinks["blankExcelCSVTemplateUrls"]> = {}) => {
    openURLInNewWindow(templates[type] ?? "");
    // Moves on at once, since nothing here learns whether the template was really saved or copied
    // in the other window.
    updater.step = STEP.edit;
  };
  return (
    <DialogContent className={styles.content}>
      <h3>{t("bulkUpdate:toAddNew", { modelNamePlural: pluralOf(type), orgName: options.orgName })}</h3>
      <Button
        variant="outlined"
        color="primary"
        startIcon={<Download />}
        testId=":download-excel-template-btn"
        onClick={() => open(links?.blankExcelCSVTemplateUrls)}
      >
        {t("bulkUpdate:downloadExcelTemplate")}
      </Button>
      <Button
        variant="outlined"
        color="primary"
        startIcon={<GoogleDrive />}
        testId=":copy-sheets-template-btn"
        onClick={() => open(links?.blankGoogleSheetCSVTemplateUrls)}
      >
        {t("bulkUpdate:copySheetsTemplate")}
      </Button>
    </DialogContent>
  );
});
