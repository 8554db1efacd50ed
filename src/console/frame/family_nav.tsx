/*
 * Draws the navigation of a family from one table, whose entries hold a tab's label, tracked
 * event, icon, path and count. The same list stands in the top bar under a title and in a bar of
 * its own. Neither keeps the chosen tab as state: it is worked out from the router's path at each
 * render, so a press just tracks its event and goes to the path. The colours and the test for
 * showing tabs are exported, so that the bars around them decide alike.
 */
import { observer } from "mobx-react-lite";
import { useEffect, type CSSProperties } from "react";
import { accountStore } from "../../core/account/account_store";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Badge } from "../../design/core/badge";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Home } from "../../design/icons/home";
import { Journal } from "../../design/icons/journal";
import { Notifications } from "../../design/icons/notifications";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { ColorUtils } from "../../design/theme/color_utils";
import { useText } from "../../strings";
import { badgeCountsService } from "../navigation/badge_counts_service";
import { navService } from "../navigation/nav_service";
import { router } from "../router/console_router";
import styles from "./family_nav.module.css";
import { countInWindowTitle } from "./window_title";

const TABS = [
  {
    label: "familyNav:tabHome",
    event: "switchTabFamilyHome",
    Icon: Home,
    path: "/family/feed",
    // A function, because the table is built once: the number is read afresh whenever the tabs are
    // drawn.
    count: () => badgeCountsService.getParentHomeCount(),
  },
  {
    label: "familyNav:tabJournals",
    event: "switchTabFamilyJournals",
    Icon: Journal,
    path: "/family/journals",
    count: () => 0,
  },
  {
    label: "familyNav:tabNotifications",
    event: "switchTabFamilyNotifications",
    Icon: Notifications,
    path: "/parent/notifications",
    /** Older mails lead there. */
    otherPath: "/inbox/family",
    count: () => badgeCountsService.getParentNotificationCount(),
  },
] as const;

/**
 * Only one entry has `otherPath`, so this union needs an `in` check before that field is read.
 */
type Tab = (typeof TABS)[number];

/** Screens that belong to none count as Home. */
function currentTab(): Tab {
  // Only the address is put in lower case, so the paths in the table must be written that way.
  const path = router.location.path.toLowerCase();
  // A path may match anywhere in the address, and the first match in table order wins:
  // `/family/journals/12` gives Journals, `/inbox/family` gives Notifications, `/family/settings`
  // falls through to Home.
  return (
    TABS.find((tab) => path.includes(tab.path) || ("otherPath" in tab && path.includes(tab.otherPath))) ??
    TABS[0]
  );
}

/** They stand in place of a title. */
export function hasFamilyTabs(): boolean {
  const { fillsWindow, hidesAccount } = router.frame;
  // A parent has no tabs on screens that fill the window or hide the account.
  return accountStore.currentRole === "parent" && !fillsWindow && !hidesAccount;
}

/** The colour that the family has chosen, with text that can be read on it. */
export function familyColours(): CSSProperties {
  // An empty colour also takes the fallback, which `??` would let through.
  const color = accountStore.authUser?.theme?.color || "#396fbf";
  // A lightness of 0.8 gets dark text, 0.3 gets white, and so does exactly 0.57.
  const isLight = ColorUtils.getLightness(color) > 0.57;
  const text = isLight ? "#333333" : "#ffffff";
  // On a light colour `--familyColor` is the dark text colour instead of the chosen one, so both
  // variables are then `#333333`.
  const colours = { "--textPrimary": text, "--familyColor": isLight ? text : color };
  // The cast is needed because `CSSProperties` knows no custom properties.
  return { ...colours, color: text, background: color } as CSSProperties;
}

/** The tabs of a family or, on phones, the name of the one on show. */
export const FamilyTabs = observer(function FamilyTabs() {
  const t = useText();
  // The sum goes in as a function, since the empty list runs this once per mount and a plain
  // number would stay at its first value. What `countInWindowTitle` returns becomes the clean-up
  // of the effect.
  useEffect(
    () =>
      countInWindowTitle(() => badgeCountsService.getParentHomeCount() + badgeCountsService.unreadMessages),
    [],
  );
  return (
    <>
      <h1 className={styles.title}>{t(currentTab().label)}</h1>
      <Tabs className={styles.tabs} />
    </>
  );
});

/** On phones the tabs lie under the thumb. */
export const FamilyBar = observer(function FamilyBar() {
  const t = useText();
  return (
    <nav className={styles.bar} style={familyColours()} aria-label={t("familyNav:tabsAriaLabel")}>
      <ScreenreaderHeader text={t("familyNav:tabBarScreenReaderTitle")} />
      <Tabs />
    </nav>
  );
});

const Tabs = observer(function Tabs({ className }: { className?: string }) {
  const t = useText();
  // This is an entry of `TABS` itself, not a copy, so the tabs can be compared with it by
  // identity.
  const current = currentTab();
  return (
    <ul className={joinClasses(styles.list, className)} aria-label={t("familyNav:tabsAriaLabel")}>
      {TABS.map((tab) => (
        <li key={tab.path}>
          <ButtonBase
            className={styles.tab}
            aria-current={tab === current ? "page" : undefined}
            onClick={() => {
              trackScreenEvent(tab.event);
              navService.goToPath(tab.path, true);
            }}
          >
            <tab.Icon size={22} />
            <span className={styles.label}>{t(tab.label)}</span>
            <Badge badgeContent={tab.count()} />
          </ButtonBase>
        </li>
      ))}
    </ul>
  );
});
