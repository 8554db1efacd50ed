import { Button } from "../../design/core/button";
import { Show } from "../../design/icons/show";
import { drawing } from "../../design/pictures/picture_address";
import { useText } from "../../strings";
import styles from "./lti_page.module.css";

/** Somebody went on in another tab; what they have changed there shows once this page is asked again. */
export function WelcomeBack({ onView }: { onView: () => void }) {
  const t = useText("ltiIntegration");
  return (
    <div className={styles.content}>
      <h1 className={styles.title}>{t("ltiIntegration:refreshToView.welcomeBack")}</h1>
      <img src={drawing("student_responding")} alt="" height={160} />
      <Button
        variant="contained"
        size="large"
        startIcon={<Show size={20} />}
        testId=":lti-refresh-to-view-activity-btn"
        onClick={onView}
      >
        {t("ltiIntegration:refreshToView.viewActivity")}
      </Button>
    </div>
  );
}
