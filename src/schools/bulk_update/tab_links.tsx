import { Link } from "../../design/core/link";
import { t } from "../../strings";
import type { Updater } from "./updater";
import styles from "./updater.module.css";

/** Classes are put together from people whom the school has: where to add them first. */
export function TabLinks({ updater, isLater }: { updater: Updater; isLater?: boolean }) {
  const { openTab } = updater.options;
  return (["students", "teachers"] as const).map((modelType) => (
    <p key={modelType}>
      {t(isLater ? "bulkUpdate:toAddnewModelType2" : "bulkUpdate:toAddnewModelType", { modelType })}{" "}
      <Link
        className={styles.tabLink}
        onClick={() => openTab(modelType === "students" ? "studentList" : "teachers")}
      >
        <strong>{t(isLater ? `bulkUpdate:${modelType}` : `bulkUpdate:${modelType}Tab`)}</strong>
      </Link>
      {isLater && ` ${t("bulkUpdate:tab")}`}.
    </p>
  ));
}
