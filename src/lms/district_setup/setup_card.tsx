/*
 * Tells whether a district is connected and opens the setup from its button. The same isConnected
 * chooses the tick, the text and the look of the button, and then the step at which the dialog
 * starts.
 */
import { Button } from "../../design/core/button";
import { dialog } from "../../design/dialogs/open_dialog";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { useText } from "../../strings";
import styles from "./district_setup.module.css";

interface SetupCardProps {
  districtId: string;
  isConnected: boolean;
}

/**
 * The dialog comes by a dynamic import, apart from the card's own code. Escape is off, so a stray
 * key doesn't discard a half-filled form.
 */
const openSetup = dialog(() => import("./setup_dialog"), {
  name: "lmsDistrictSetup",
  fullWidth: false,
  maxWidth: false,
  fillsPhones: true,
  closesOnEscape: false,
});

export default function SetupCard({ districtId, isConnected }: SetupCardProps) {
  const t = useText("ltiIntegration");
  return (
    <div className={styles.card}>
      {isConnected && <GreenCheckCircleFilled size={60} />}
      <p>{t(`ltiIntegration:districtSetup.introModal.${isConnected ? "bodySuccess" : "bodyIntro"}`)}</p>
      <Button
        {...(isConnected ? { variant: "outlined" } : { variant: "contained" })}
        testId=":district-setup-learn-more-btn"
        instrument="districtSetupLearnMoreClicked"
        onClick={() => openSetup({ districtId, isConnected })}
      >
        {t("ltiIntegration:districtSetup.learnMoreLink")}
      </Button>
    </div>
  );
}
