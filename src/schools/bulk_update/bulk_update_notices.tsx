/*
 * Draws what a school's tab has to say about imports: a status line for the older ones, a banner
 * for bulk updates, and a download dialog while bulkUpdates.download is set. The parts read the
 * same SchoolDashboard and are MobX observers, so they follow its observable state without passing
 * anything between them. Outside the skills tab, isBulkUpdate divides the status codes: a key of
 * CSV_UPDATE_MODEL_TYPES is left to Banner, other codes to ImportStatus. Banner puts a running
 * import before a waiting update, whose words come from wordsAbout.
 */
import { observer } from "mobx-react-lite";
import { flagStore } from "../../core/flags/flag_store";
import { inWords } from "../../core/shared/in_words";
import { CSV_UPDATE_MODEL_TYPES } from "../../console/constants/school_tables";
import { DownloadFileModal } from "../../console/download_file/download_file_modal";
import { buildSettings } from "../../core/build_settings";
import { saveFileFrom } from "../../core/utils/save_file";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import type { SchoolDashboard } from "../dashboard/school_dashboard";
import styles from "./bulk_update_notices.module.css";
import type { WaitingUpdate } from "./waiting_update";

/** What a tab tells about imports and previews, and the download that somebody has asked for. */
export const BulkUpdateNotices = observer(function BulkUpdateNotices({
  dashboard,
}: {
  dashboard: SchoolDashboard;
}) {
  const { bulkUpdates, orgId } = dashboard;
  return (
    <>
      <ImportStatus dashboard={dashboard} />
      <Banner dashboard={dashboard} />
      {bulkUpdates.download && (
        <DownloadFileModal
          title={t("bulkUpdate:downloadFile")}
          downloadUrl="/api/org/download_bulk_data_csv"
          downloadUrlParams={{ org_id: orgId, model_type: bulkUpdates.download, include_archived: false }}
          onFileReady={(url) => url && saveFileFrom(url)}
          onExit={bulkUpdates.endDownload}
        />
      )}
    </>
  );
});

/**
 * Looks at own keys only, so an inherited name such as "constructor" doesn't pass for a model
 * type. The type guard is what lets Banner index the table with a plain string.
 */
const isBulkUpdate = (code: string): code is keyof typeof CSV_UPDATE_MODEL_TYPES =>
  Object.hasOwn(CSV_UPDATE_MODEL_TYPES, code);

/** Of the older imports. */
const ImportStatus = observer(function ImportStatus({ dashboard }: { dashboard: SchoolDashboard }) {
  const { import_status_code: code = "", skills_import_status_code: skillsCode = "" } = dashboard.org;
  // The skills tab returns from within this block, so the roster code is never read there. Only
  // the two codes of a skills import under way are shown.
  if (dashboard.view === "skills") {
    if (skillsCode !== "processing" && skillsCode !== "updating_skills") return null;
    return <p className={styles.status}>Skills Import Status: {inWords(skillsCode)}</p>;
  }
  if (["", "activated", "empty"].includes(code) || isBulkUpdate(code)) return null;
  return (
    <p className={styles.status}>
      Import Status:{" "}
      {code === "error" ? (
        <>
          Sorry, it looks like an error has occurred with your recent CSV Import. Please use the webform to
          contact Kivora for additional support on your import:{" "}
          <Link href={buildSettings.supportRequestUrl} target="_blank">
            {buildSettings.supportRequestUrl}
          </Link>
        </>
      ) : (
        inWords(code)
      )}
    </p>
  );
});

/**
 * Chooses its words in order: the running import, then the waiting update, then no banner at all.
 */
const Banner = observer(function Banner({ dashboard }: { dashboard: SchoolDashboard }) {
  const { view, org, bulkUpdates } = dashboard;
  const isSkills = view === "skills";
  const isTable = view !== "overview" && view !== "analytics";
  if (
    !isTable ||
    !flagStore.isOn(isSkills ? "use-generic-csv-skills-import" : "allow-incremental-csv-rostering")
  ) {
    return null;
  }
  const code = (isSkills ? org.skills_import_status_code : org.import_status_code) ?? "";
  // Code and update must come from the same side, skills or rosters, or the banner would mix two
  // separate imports.
  const update = isSkills ? bulkUpdates.waitingSkills : bulkUpdates.waiting;
  let words: [main: string, more?: string] | undefined;
  if (isBulkUpdate(code)) {
    const importStep = t("bulkUpdate:processingUpdates", { modelType: CSV_UPDATE_MODEL_TYPES[code] });
    words = [t("bulkUpdate:importStatusWithStep", { importStep }), t("bulkUpdate:emailImportStatus")];
  } else if (update) words = wordsAbout(update);
  if (!words) return null;
  // Someone's own ready preview gets no button while an import runs, because the banner then
  // speaks of that import. The true passed to open below also resumes a preview that no mail has
  // told of, which open would otherwise pass over.
  const isReady = !isBulkUpdate(code) && update?.isOwn && update.state === "ready";
  return (
    <section className={styles.banner}>
      <div>
        <strong>{words[0]}</strong>
        {words[1] && <p>{words[1]}</p>}
      </div>
      {isReady && (
        <Button
          variant="contained"
          testId=":bulk-update-csv-update-button"
          onClick={() => void bulkUpdates.open(update.type, true)}
        >
          {t("bulkUpdate:viewPreview")}
        </Button>
      )}
    </section>
  );
});

/**
 * Gives the main line and, for some states, a second one. A colleague's update reads the same in
 * every state, since isOwn is settled before state is looked at.
 */
function wordsAbout({ isOwn, isMailed, email, state }: WaitingUpdate): [string, string?] {
  if (!isOwn) {
    return [
      t("bulkUpdate:bulkUpdateInProgress"),
      t("bulkUpdate:anotherAdminUploadingData", { adminEmail: email }),
    ];
  }
  const values = { taskAuthUserEmail: email };
  switch (state) {
    case "ready":
      return isMailed
        ? [t("bulkUpdate:bulkUpdatePreviewReady"), t("bulkUpdate:emailSentToUser", values)]
        : [t("bulkUpdate:bulkUpdatePreviewReady")];
    case "failed":
      return [t("bulkUpdate:lastUpdateFailed"), t("bulkUpdate:tryAgainIfIssuePersists")];
    case "busy":
      return [t("bulkUpdate:uploadingData"), t("bulkUpdate:emailWhenPreviewReadyWithUserInfo", values)];
  }
}
