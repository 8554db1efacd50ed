import { Button } from "../../../design/core/button";
import { IconButton } from "../../../design/core/icon_button";
import { Attachment } from "../../../design/icons/attachment";
import { Send } from "../../../design/icons/send";
import { t } from "../../../strings";
import areaStyles from "./composer_area.module.css";
import styles from "./message_composer.module.css";

/** Holds the composer's place until it is known whether one may write. */
export function ComposerSkeleton() {
  // Nothing in here can take focus or input, and aria-busy tells assistive technology that the
  // region is still loading.
  return (
    <div className={areaStyles.area} aria-busy>
      <div className={styles.composer}>
        <textarea
          className={styles.text}
          rows={1}
          disabled
          aria-label={t("messaging:sendMessagePlaceholder")}
        />
        <div className={styles.buttons}>
          <IconButton
            disabled
            aria-label={t("messaging:addAttachment")}
            testId=":add-messaging-attachment-skeleton"
          >
            <Attachment />
          </IconButton>
          <div className={styles.end}>
            <Button variant="contained" startIcon={<Send size={20} />} disabled>
              {t("messaging:send")}
            </Button>
          </div>
        </div>
      </div>
    </div>
  );
}
