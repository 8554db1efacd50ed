import { observer } from "mobx-react-lite";
import { Chip } from "../../design/core/chip";
import { DialogContent } from "../../design/core/dialog";
import { LinearProgress } from "../../design/core/linear_progress";
import { FileInputButton } from "../../design/inputs/file_input_button";
import { t } from "../../strings";
import { EditingRules } from "./edit_step";
import { capitalized, pluralOf } from "./labels";
import type { Updater } from "./updater";
import styles from "./updater.module.css";

export const UploadStep = observer(function UploadStep({ updater }: { updater: Updater }) {
  const { type, purpose, file, progress } = updater;
  const modelNamePlural = pluralOf(type);
  if (progress !== undefined) {
    return (
      <DialogContent className={styles.content}>
        <LinearProgress value={progress} />
        <strong>{t("bulkUpdate:uploadingFiles", { modelNamePlural })}</strong>
        <p>{t("bulkUpdate:canTakeSomeTime")}</p>
        <p>{t("bulkUpdate:exitTipDetails")}</p>
      </DialogContent>
    );
  }
  return (
    <DialogContent className={styles.content}>
      <h3>{t("bulkUpdate:uploadFileJustEdited", { modelNamePlural: capitalized(modelNamePlural) })}</h3>
      {purpose === "edit" && <EditingRules updater={updater} />}
      {file ? (
        <Chip
          label={file.name}
          deleteLabel={t("common:delete")}
          onDelete={() => (updater.file = undefined)}
        />
      ) : (
        <FileInputButton
          variant="contained"
          acceptFormats={[".csv"]}
          testId=":org-rostering-select-csv-btn"
          onSelectFile={(chosen) => (updater.file = chosen)}
        >
          {t("bulkUpdate:selectCSV")}
        </FileInputButton>
      )}
    </DialogContent>
  );
});
