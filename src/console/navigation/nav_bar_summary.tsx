/*
 * Shows the signed-in user with the number of unread things, keeps those numbers polled, and
 * toggles the side menu on a click. What the polling returns becomes the effect's cleanup, run
 * before a new person or role starts the next one.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { accountStore } from "../../core/account/account_store";
import { Badge } from "../../design/core/badge";
import { DownArrow } from "../../design/icons/down_arrow";
import { badgeCountsService } from "./badge_counts_service";
import { pollBadgeCounts, renewMenu } from "./badge_polling";
import styles from "./nav_bar_summary.module.css";
import { getMenuLabel, isMenuOpen, toggleMenu } from "./side_menu_state";
import { UserNavSummaryButton } from "./user_nav_summary_button";

/** Who is signed in, and how much waits for them; opens the side menu. */
export const NavBarSummary = observer(function NavBarSummary() {
  const { currentRole, authUser } = accountStore;
  // Another person or role has other numbers.
  useEffect(() => pollBadgeCounts(), [currentRole, authUser?.person_id]);
  // Stands after the effect, since hooks may not be skipped between renders.
  if (!currentRole) return null;
  return (
    <Badge badgeContent={badgeCountsService.getTotalUnreadCount(currentRole)} badgeClassName={styles.count}>
      <UserNavSummaryButton
        label={getMenuLabel()}
        aria-expanded={isMenuOpen()}
        hideText="xs"
        testId=":webapp-nav-summary"
        eventName="ProfileIcon"
        endIcon={<DownArrow size={20} />}
        onClick={() => {
          // Not awaited, so the menu reacts at once; it also runs on the click that closes the
          // menu.
          void renewMenu();
          toggleMenu();
        }}
      />
    </Badge>
  );
});
