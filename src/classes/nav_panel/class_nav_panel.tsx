/*
 * Draws the navigation of the class named in the route, in a form that depends on the window.
 * Narrow windows get a row of tabs in place, and wide ones get a panel that is rendered through a
 * portal into an element of the surrounding frame, or just a button to bring it back while it is
 * hidden. Both forms share one set of tabs, built by getClassTabs, and the colours of the class.
 * Whether the panel is hidden is kept outside the components, so the button and the header change
 * the same state.
 */
import { observer } from "mobx-react-lite";
import { useEffect, type CSSProperties, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { classDataManager } from "../../console/data/class_data_manager";
import { AfterFrame } from "../../console/elements/after_frame";
import { Count } from "../../console/elements/count";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { router } from "../../console/router/console_router";
import { getClassPanelPlace, hideClassPanel, isClassPanelHidden } from "../../console/frame/class_panel";
import { countInWindowTitle } from "../../console/frame/window_title";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { ClassInfo } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { AccountSettings } from "../../design/icons/account_settings";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { ColorUtils } from "../../design/theme/color_utils";
import { useMediaQuery } from "../../design/theme/use_media_query";
import { t } from "../../strings";
import { openManageClassModal } from "../dialogs";
import styles from "./class_nav_panel.module.css";
import { findTab, getClassTabs, type ClassTabKey } from "./class_tabs";

interface ClassNavPanelProps {
  /**
   * Marks the current tab only when the router's path matches none of the known addresses.
   */
  selectedFeedType: ClassTabKey;
  /** The host's own list, for which only wide windows have room. */
  children?: ReactNode;
}

/** The class and its screens: beside each of them on wide windows, and a row of tabs on narrow ones. */
export const ClassNavPanel = observer(function ClassNavPanel({
  selectedFeedType,
  children,
}: ClassNavPanelProps) {
  // The class comes from the route and not from a property, so the panel follows navigation by
  // itself.
  const { classId = "" } = router.current?.params ?? {};
  const classInfo = classDataManager.get(classId);
  const isWide = useMediaQuery("(min-width: 992px)");
  // Hooks have to run on every drawing, so this stays above the early returns. It passes a
  // function and not a number, so that the count can be read again later.
  useEffect(() => countInWindowTitle(() => badgeCountsService.unreadMessages), []);
  const style = coloursOf(classInfo.theme?.color);
  // Built once for both layouts. The ending keeps the test ids of the two apart, as in
  // ":journal-tab" and ":journal-tab-mobile".
  const tabs = (
    <ClassTabs {...{ classId, classInfo, selectedFeedType }} testIdEnding={isWide ? "" : "-mobile"} />
  );
  // Tested before the hidden state, so a panel hidden on a wide window doesn't take the tabs away
  // from a narrow one.
  if (!isWide) {
    return (
      <nav aria-label="Class" className={styles.row} style={style}>
        {tabs}
      </nav>
    );
  }
  if (isClassPanelHidden()) {
    return (
      <IconButton
        aria-label={t("common:showSideNav")}
        className={styles.show}
        onClick={() => hideClassPanel(false)}
      >
        <Right />
      </IconButton>
    );
  }
  // Without a place in the frame there is nothing to render into, and the component draws nothing.
  const place = getClassPanelPlace();
  return (
    place &&
    createPortal(
      <nav aria-label="Class" className={styles.panel}>
        <div className={styles.head} style={style}>
          <ClassHeader classInfo={classInfo} />
          {tabs}
        </div>
        <AfterFrame>{children}</AfterFrame>
      </nav>,
      place,
    )
  );
});

/** The colour of the class, with text that can be read on it. */
function coloursOf(color = "var(--backgroundSelected)"): CSSProperties {
  // Lightness can't be computed from a CSS variable, so those colours, the default included, get
  // white text. Otherwise the limit itself still counts as dark: 0.57 gives white text, 0.6 gives
  // the theme's primary text colour.
  const isLight = !color.startsWith("var") && ColorUtils.getLightness(color) > 0.57;
  return { background: color, color: isLight ? "var(--textPrimary)" : "#fff" };
}

/**
 * Instructors can press the icon and have a settings button, while others see the same icon
 * without a button around it. The button that hides the panel depends on a flag and not on the
 * role.
 */
const ClassHeader = observer(function ClassHeader({ classInfo }: { classInfo: Partial<ClassInfo> }) {
  const isInstructor = accountStore.isInstructor();
  const role = accountStore.currentRole;
  // The span is drawn even when the class has no picture. It is made once here because both
  // branches below use it.
  const icon = (
    <span className={styles.icon}>{classInfo.icon_url && <img src={classInfo.icon_url} alt="" />}</span>
  );
  return (
    <div className={styles.header}>
      {isInstructor ? (
        <ButtonBase
          aria-label={t("common:changeClassIcon")}
          className={styles.iconButton}
          onClick={() => openSettings("edit_icon")}
        >
          {icon}
        </ButtonBase>
      ) : (
        icon
      )}
      <div className={styles.names}>
        <div className={styles.name} dir="auto">
          {classInfo.name}
        </div>
        <div className={styles.role}>{role === "org_admin" ? "administrator" : role}</div>
      </div>
      {isInstructor && (
        <IconButton
          color="inherit"
          aria-label={t("common:classSettings")}
          className={styles.headButton}
          onClick={() => openSettings()}
        >
          <AccountSettings size={20} />
        </IconButton>
      )}
      {flagStore.isOn("enable-class-nav-show-hide-toggle") && (
        <IconButton
          color="inherit"
          aria-label={t("common:hideSideNav")}
          className={styles.headButton}
          onClick={() => hideClassPanel()}
        >
          <Left size={20} />
        </IconButton>
      )}
    </div>
  );
});

/**
 * Both buttons of the header come through here, so each opening is reported to both tracking
 * services. The icon passes "edit_icon" as the state to start in, and the settings button passes
 * none.
 */
function openSettings(startState?: string): void {
  trackScreenEvent("ClassSettings");
  openManageClassModal(startState);
  trackingService.trackGenericEvent("manage_class", "wrench_clicked");
}

interface ClassTabsProps {
  classId: string;
  classInfo: Partial<ClassInfo>;
  selectedFeedType: ClassTabKey;
  testIdEnding: string;
}

/**
 * Draws whatever getClassTabs returns, in that order. A press on the current Progress tab does
 * nothing, while other current tabs still run open(), so pressing Journal again drops the calendar
 * and navigates anew.
 */
const ClassTabs = observer(function ClassTabs(props: ClassTabsProps) {
  const { classId, classInfo, selectedFeedType, testIdEnding } = props;
  return (
    <ul className={styles.tabs}>
      {getClassTabs(classId, classInfo).map(({ key, label, icon: TabIcon, testId, badge, open }) => {
        // The path wins over the host's word: at "/blog/b1" the Blog tab is marked even if the
        // host still says "journal".
        const isCurrent = key === (findTab(router.location.path) ?? selectedFeedType);
        return (
          <li key={key}>
            <ButtonBase
              testId={testId && testId + testIdEnding}
              aria-current={isCurrent ? "page" : undefined}
              className={joinClasses(styles.tab, isCurrent && styles.current)}
              onClick={() => (key === "skills" && isCurrent ? undefined : open())}
            >
              <TabIcon size={20} />
              {label}
              <span
                className={styles.badge}
                data-testid={key === "inbox" ? ":notifications-tab-unread-count" : undefined}
              >
                <Count displayNumber={badge} color="danger" />
              </span>
            </ButtonBase>
          </li>
        );
      })}
    </ul>
  );
});
