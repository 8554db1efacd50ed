import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { DialogContent, DialogTitle } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Board } from "../../design/icons/board";
import { useText } from "../../strings";
import type { BannerType } from "./feed_banner";
import styles from "./feed_banner.module.css";
import { lmsHelpLink } from "./help_link";

interface BannerDialogProps {
  type: BannerType;
  audience: "teacher" | "student";
  dialog: OpenDialog;
}

export default function BannerDialog({ type, audience, dialog }: BannerDialogProps) {
  const t = useText("ltiIntegration");
  return (
    <DialogContent className={styles.dialog}>
      <CloseButton instrument="clickCloseButton" className={styles.close} onClick={() => dialog.dismiss()} />
      <DialogTitle>{t(`ltiIntegration:${type}.${audience}.dialogTitle`)}</DialogTitle>
      <Board size={56} color="var(--primary)" />
      <p>{t(`ltiIntegration:${type}.${audience}.dialogTextBlurb1`)}</p>
      <p>{t(`ltiIntegration:${type}.${audience}.dialogTextBlurb2`)}</p>
      {audience === "teacher" && type === "ltiClassActivitiesBanner" && (
        <Button
          variant="outlined"
          testId=":lti-teacher-help-btn"
          href={lmsHelpLink("teacher")}
          target="_blank"
        >
          {t("ltiIntegration:ltiClassActivitiesBanner.teacherHelpCta")}
        </Button>
      )}
    </DialogContent>
  );
}
