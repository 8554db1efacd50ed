import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { ButtonBase } from "../../design/core/button_base";
import { dialog } from "../../design/dialogs/open_dialog";
import { Board } from "../../design/icons/board";
import { Help } from "../../design/icons/help";
import { t } from "../../strings";
import styles from "./feed_banner.module.css";

/** Of a class that has a course, or of an activity that was assigned in one. */
export type BannerType = "ltiClassActivitiesBanner" | "ltiActivityBanner";

interface FeedBannerProps {
  type: BannerType;
  connectedLmsNames?: readonly string[];
}

const openAbout = dialog(() => import("./banner_dialog"), {
  name: "lmsBanner",
  maxWidth: "xs",
  fillsPhones: true,
});

/** Tells the members of a class that some of its activities are in their learning platform. */
export const LtiFeedBanner = observer(function LtiFeedBanner({
  type,
  connectedLmsNames = [],
}: FeedBannerProps) {
  const isStudent = accountStore.currentRole === "student";
  const isInstructor = accountStore.isInstructor();
  if (!connectedLmsNames.includes("canvas") || !(isInstructor || isStudent)) return null;
  const audience = isInstructor ? "teacher" : "student";
  return (
    <ButtonBase className={styles.banner} onClick={() => openAbout({ type, audience })}>
      {/* The bar stands before its words have come, so that they move nothing. */}
      <Board size={20} />
      <span>{t(`ltiIntegration:${type}.${audience}.bannerText`)}</span>
      <Help size={20} />
    </ButtonBase>
  );
});
