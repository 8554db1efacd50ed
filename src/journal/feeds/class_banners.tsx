/*
 * Stacks the notices that stand above a class journal, each of which appears under its own
 * condition. The queue of unapproved posts gets a bar that approves everything, while the other
 * views get reminders, one of which leads to that queue. Counts, titles and handlers come from the
 * class controller, so a change there draws the bars again. The home learning and campaign banners
 * don't use the controller and decide for themselves whether they show.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { HomeLearningBanner, openPendingFamiliesModal } from "../../classes";
import { accountSession } from "../../console/account/account_session";
import { NotificationBar } from "../../console/elements/notification_bar";
import { navService } from "../../console/navigation/nav_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Check } from "../../design/icons/check";
import { Close } from "../../design/icons/close";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { t } from "../../strings";
import { closeCampaign, showsCampaign, startCampaign } from "./campaign";
import styles from "./class_banners.module.css";
import type { ClassController } from "./class_controller";

/** What asks for the teacher above the journal. */
export const ClassBanners = observer(function ClassBanners({ controller }: { controller: ClassController }) {
  // The number of waiting entries is both the condition for the bar and the count in its text.
  // While an approval runs, isBusy turns the check mark into a spinner and disables the button, so
  // it can't be started again from here.
  const { approvingAll, isQueue, refreshTitle, waitingEntries } = controller;
  return (
    <div className={styles.banners}>
      <HomeLearning />
      {refreshTitle && (
        <ButtonBase className={styles.refresh} onClick={controller.refreshEntireFeed}>
          {refreshTitle}
        </ButtonBase>
      )}
      {!isQueue && <Reminders controller={controller} />}
      {isQueue && waitingEntries.length > 0 && (
        <>
          <ScreenreaderHeader text="Approve All Posts" />
          <NotificationBar
            color="action"
            buttonText="Approve All"
            testId=":bulk-approve"
            icon={approvingAll.isBusy ? <CircularProgress size={18} color="inherit" /> : <Check size={18} />}
            disabled={approvingAll.isBusy}
            onClick={() => void controller.approveAll()}
          >
            {t("journalFeed:approvePosts", { count: waitingEntries.length })}
          </NotificationBar>
        </>
      )}
      <Campaign />
    </div>
  );
});

/** What waits. On phones it stands in one row, so that the children's work isn't pushed out of sight. */
const Reminders = observer(function Reminders({ controller }: { controller: ClassController }) {
  // A bar stands while its count is above zero. The first forms its plural here: 1 gives "1
  // unapproved family member", 3 gives "3 unapproved family members". The second hands its count
  // to the string table.
  const { unapprovedItemCount, unapprovedParentCount } = controller.unapprovedCounts;
  return (
    <div className={styles.reminders}>
      {unapprovedParentCount > 0 && (
        <div>
          <ScreenreaderHeader text="Review Pending Family Approvals" />
          <NotificationBar color="danger" buttonText="Review" onClick={() => openPendingFamiliesModal()}>
            {unapprovedParentCount} unapproved family {unapprovedParentCount === 1 ? "member" : "members"}
          </NotificationBar>
        </div>
      )}
      {unapprovedItemCount > 0 && (
        <div>
          <ScreenreaderHeader text="Review Unapproved Posts" />
          <NotificationBar
            color="danger"
            buttonText="Review"
            testId=":view-unapproved-items"
            onClick={controller.goToUnapprovedItems}
          >
            {t("journalFeed:unapprovedPostCount", { count: unapprovedItemCount })}
          </NotificationBar>
        </div>
      )}
    </div>
  );
});

/** For classes that work from home for a while. */
const HomeLearning = observer(function HomeLearning() {
  // All three conditions must hold. The test stops at the first that fails, so inside the mobile
  // app's web view neither the flag nor the session is read.
  const isShown =
    !isMobileWebviewApp() &&
    flagStore.isOn("student-home-login-generation-feed-banner") &&
    accountSession.canGenerateHomeStudentLoginCodes;
  return isShown ? (
    <HomeLearningBanner onPressHomeLearningBanner={() => navService.goToPath("/home-learning/")} />
  ) : null;
});

const Campaign = observer(function Campaign() {
  // MobX doesn't observe localStorage, so storing the decision wouldn't draw the banner again.
  // This state does, and it hides the banner even where the storage refused the write.
  const [isClosed, setClosed] = useState(false);
  // Asking showsCampaign can store a decision, so the first render with a value for the flag may
  // already write to localStorage. Once the banner is closed it isn't asked again here.
  if (isClosed || !showsCampaign()) return null;
  return (
    <Alert
      severity="info"
      icon={false}
      action={
        <>
          <Button size="small" variant="contained" onClick={startCampaign}>
            Get Started
          </Button>
          <IconButton
            size="small"
            aria-label="Close"
            onClick={() => {
              // Both steps are needed. The first keeps the banner away on later visits, the second
              // takes it off the page now; with the state alone it could return as soon as this
              // component is mounted anew.
              closeCampaign();
              setClosed(true);
            }}
          >
            <Close size={18} />
          </IconButton>
        </>
      }
    >
      We Zorbel Challenge is live!{" "}
      <span className={styles.onWide}>Motivate students to read and get rewarded along the way.</span>
    </Alert>
  );
});
