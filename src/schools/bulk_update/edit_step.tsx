/*
 * Explains how to work on the file before it is handed back, in one wording for the purpose "edit"
 * and another for new records. EditingRules needs nothing but the updater's type, so it can be
 * drawn apart from this step.
 */
import { t } from "../../strings";
import { DialogContent } from "../../design/core/dialog";
import { capitalized, pluralOf } from "./labels";
import { TabLinks } from "./tab_links";
import type { Updater } from "./updater";
import styles from "./updater.module.css";

/** What to do with the file outside of Kivora. */
export function EditStep({ updater }: { updater: Updater }) {
  const { type, purpose } = updater;
  const modelNamePlural = pluralOf(type);
  // The plural is used in two forms: as it stands in running text, and capitalized as the file's
  // name, where "students" becomes "Students".
  const fileName = capitalized(modelNamePlural);
  return (
    <DialogContent className={styles.content}>
      {purpose === "edit" ? (
        <>
          <h3>{t("bulkUpdate:editDownloadedFile", { modelNamePlural: fileName })}</h3>
          <EditingRules updater={updater} />
        </>
      ) : (
        <>
          <h3>{t("bulkUpdate:addToBlank", { modelNamePlural, modelName2: fileName })}</h3>
          <p>{t("bulkUpdate:exportCSVWhenDone")}</p>
        </>
      )}
      {type === "class" && <TabLinks updater={updater} isLater />}
      {purpose === "edit" && <p>{t("bulkUpdate:continueWhenDone")}</p>}
    </DialogContent>
  );
}

/** What must stay as it was. */
export function EditingRules({ updater: { type } }: { updater: Updater }) {
  // Lesson restrictions have two paragraphs of their own; all other types share one pair, filled
  // in with the type's name and plural.
  const isLessons = type === "lesson_restrictions";
  return (
    <>
      <p>
        {isLessons
          ? t("bulkUpdate:editLessonsInstructions")
          : t("bulkUpdate:doNotEditKivoraId", { modelType: type })}
      </p>
      <p>
        {isLessons
          ? t("bulkUpdate:editLessonsWarning")
          : t("bulkUpdate:causeErrorAndDuplicates", { modelNamePlural: pluralOf(type) })}
      </p>
    </>
  );
}
