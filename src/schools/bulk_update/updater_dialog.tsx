import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { DownloadFileModal } from "../../console/download_file/download_file_modal";
import { saveFileFrom } from "../../core/utils/save_file";
import { Button } from "../../design/core/button";
import { DialogTitle } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { Stepper } from "../../design/core/stepper";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BackArrow } from "../../design/icons/back_arrow";
import { Close } from "../../design/icons/close";
import { Right } from "../../design/icons/right";
import { t } from "../../strings";
import { Choice } from "./choice";
import { DownloadStep } from "./download_step";
import { EditStep } from "./edit_step";
import { pluralOf } from "./labels";
import { PreviewStep } from "./preview_step";
import { STEP, type Updater } from "./updater";
import styles from "./updater.module.css";
import { UploadStep } from "./upload_step";

const SCREENS = [DownloadStep, EditStep, UploadStep, PreviewStep];

export default observer(function UpdaterDialog({
  updater,
  dialog,
}: {
  updater: Updater;
  dialog: OpenDialog;
}) {
  useEffect(() => updater.start(), [updater]);
  useEffect(() => {
    dialog.onEscape = () => void updater.close();
  }, [dialog, updater]);
  const { purpose, step, options } = updater;
  const Screen = SCREENS[step]!;
  return (
    <>
      <div className={styles.top}>
        <div className={styles.heading}>
          <IconButton aria-label="close-icon" onClick={() => void updater.close()}>
            <Close />
          </IconButton>
          <DialogTitle className={styles.title}>{titleOf(updater)}</DialogTitle>
        </div>
        {purpose && (
          <Stepper
            className={styles.steps}
            activeStep={step}
            steps={[
              t(purpose === "new" ? "bulkUpdate:getTemplate" : "bulkUpdate:downloadData"),
              t("bulkUpdate:edit"),
              t("bulkUpdate:upload"),
              t("bulkUpdate:previewAndConfirm"),
            ]}
          />
        )}
      </div>
      {purpose ? (
        <>
          <Screen updater={updater} />
          <Actions updater={updater} />
        </>
      ) : (
        <Choice updater={updater} />
      )}
      {updater.isDownloading && (
        <DownloadFileModal
          title={t("bulkUpdate:downloadFile")}
          downloadUrl="/api/org/download_bulk_data_csv"
          downloadUrlParams={{
            org_id: options.orgId,
            model_type: updater.type,
            include_archived: updater.includesArchived,
          }}
          onFileReady={(url) => url && saveFileFrom(url)}
          onExit={() => (updater.isDownloading = false)}
        />
      )}
    </>
  );
});

/** Shown with a capital at the beginning of each word. */
function titleOf({ purpose, type }: Updater): string {
  const modelNamePlural = pluralOf(type);
  if (purpose === "new") return t("bulkUpdate:addNewModelName", { modelNamePlural });
  if (purpose === "edit") {
    return type === "lesson_restrictions"
      ? t("bulkUpdate:editExistingLessonSettings")
      : t("bulkUpdate:editExistingModelName", { modelNamePlural });
  }
  return type === "class"
    ? t("bulkUpdate:importClassRosters")
    : t("bulkUpdate:addAndUpdateInBulk", { modelNamePlural });
}

const Actions = observer(function Actions({ updater }: { updater: Updater }) {
  const { step, purpose, progress, canConfirm, isConfirmed } = updater;
  const isWorking = progress !== undefined;
  return (
    <div className={styles.actions}>
      <Button
        color="primary"
        startIcon={<BackArrow />}
        disabled={isWorking}
        testId=":org-rostering-back-arrow-icon"
        onClick={() => void updater.back()}
      >
        {t("bulkUpdate:back")}
      </Button>
      {step === STEP.preview && canConfirm && !isConfirmed && (
        <span className={styles.hint}>{t("bulkUpdate:scrollToConfirmChange")}</span>
      )}
      {(step === STEP.edit || (step === STEP.download && purpose === "new" && updater.type !== "class")) && (
        <Button
          color="primary"
          endIcon={<Right />}
          testId=":org-rostering-next-arrow-btn"
          onClick={() => updater.next()}
        >
          {t("bulkUpdate:continue")}
        </Button>
      )}
      {step === STEP.upload && updater.file && (
        <SubmitButton updater={updater} disabled={isWorking} onClick={() => void updater.upload()}>
          {t("bulkUpdate:uploadAndPreview")}
        </SubmitButton>
      )}
      {step === STEP.preview && (
        <SubmitButton updater={updater} disabled={!isConfirmed} onClick={() => void updater.makeUpdates()}>
          {t("bulkUpdate:makeUpdates")}
        </SubmitButton>
      )}
    </div>
  );
});

interface SubmitButtonProps {
  updater: Updater;
  disabled: boolean;
  onClick: () => void;
  children: string;
}

function SubmitButton({ updater, ...props }: SubmitButtonProps) {
  return (
    <Button
      {...props}
      variant="contained"
      color="secondary"
      testId=":bulk-update-submit-btn"
      instrument="clickedBulkUpdateSubmitUpdate"
      eventProperties={{ bulkUpdateModalType: updater.type }}
    />
  );
}
