import { Button } from "../../design/core/button";
import { Dialog, DialogContent, DialogTitle } from "../../design/core/dialog";
import { Draft } from "../../design/icons/draft";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { useText } from "../../strings";
import styles from "./lti_page.module.css";

interface LtiRedirectModalProps {
  type: "done" | "draft" | "complete";
  title: string;
  onOkPressed: () => void;
  isFullScreen?: boolean;
}

/** Something is finished in Kivora; the person goes on in the learning platform. */
export function LtiRedirectModal({ type, title, onOkPressed, isFullScreen }: LtiRedirectModalProps) {
  const t = useText();
  return (
    <Dialog open fullScreen={isFullScreen} onClose={(reason) => reason !== "backdropClick" && onOkPressed()}>
      {isFullScreen && (
        <header className={styles.bar}>
          <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={40} />
        </header>
      )}
      <DialogContent className={styles.content}>
        {type === "draft" ? (
          <Draft size={77} className={styles.draft} />
        ) : (
          <GreenCheckCircleFilled size={77} />
        )}
        <DialogTitle className={styles.title}>{title}</DialogTitle>
        <Button variant="outlined" size="large" testId=":lti-return-to-canvas-btn" onClick={onOkPressed}>
          Return to Canvas
        </Button>
      </DialogContent>
    </Dialog>
  );
}
