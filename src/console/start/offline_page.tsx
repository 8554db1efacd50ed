import { Button } from "../../design/core/button";
import { Warning } from "../../design/icons/warning";
import { Colors } from "../../design/theme/colors";
import { useText } from "../../strings";
import styles from "./start.module.css";

/** Stands in place of the console until there is a connection for its first start. */
export function OfflinePage() {
  const t = useText();
  return (
    <main className={styles.message}>
      <Warning size={100} color={Colors.yellowOrange} />
      <h1>{t("common:offlineErrorAlertTitle")}</h1>
      <Button
        variant="contained"
        size="large"
        instrument="refreshPageButton"
        testId=":refresh-offline-page-btn"
        onClick={() => window.location.reload()}
      >
        {t("common:refresh")}
      </Button>
    </main>
  );
}
