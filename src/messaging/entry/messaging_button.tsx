import { autorun } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { goToMessagingFromWebapp } from "../../core/routing/navigation";
import { loadOnDemand } from "../../core/utils/load_on_demand";
import { Badge } from "../../design/core/badge";
import { Button } from "../../design/core/button";
import { joinClasses } from "../../design/core/join_classes";
import { Messages } from "../../design/icons/messages";
import { useText } from "../../strings";
import { findOutbox } from "../conversations/outbox";
import { countUnread, unreadMessages } from "../conversations/unread_count";
import { openMessagesUnavailable } from "./dialogs";
import styles from "./messaging_button.module.css";

/** What hung when a page or a sign-in ended goes out once its author is back, wherever they are. */
async function sendWhatWaits(personId = ""): Promise<void> {
  if (!findOutbox(personId).length) return;
  const { hearNews } = await loadOnDemand(() => import("../conversations/live_updates"));
  hearNews();
}

/** The way from any screen of the console to the messages, and how many wait there. */
export default observer(function MessagingButton() {
  // The table of messaging comes with half of all texts.
  const t = useText("navSummary");
  useEffect(() => unreadMessages.watch(), []);
  // The browser's tab tells it, too.
  useEffect(() => autorun(() => badgeCountsService.setUnreadMessages(countUnread())), []);
  const { status, authUser } = accountStore;
  const personId = authUser?.person_id;
  useEffect(() => void sendWhatWaits(personId), [personId]);
  if (!accountStore.isLoggedIn()) return null;
  const isClass = status === "AUTHED_CLASS";
  const count = countUnread();
  const open = () => {
    if (isClass) openMessagesUnavailable();
    else goToMessagingFromWebapp({ searchParams: { webappref: router.location.absoluteUrl } });
  };
  return (
    <Button
      color="inherit"
      className={joinClasses(styles.button, isClass && styles.dimmed)}
      testId=":brevolin-messaging-button"
      instrument="enterMessaging"
      onClick={open}
    >
      <Messages size={24} />
      <span className={styles.label}>{t("navSummary:messages")}</span>
      <span className={styles.unread}>, {t("navSummary:unreadMessages", { count })}</span>
      <span aria-hidden className={styles.count}>
        <Badge badgeContent={count} />
      </span>
    </Button>
  );
});
