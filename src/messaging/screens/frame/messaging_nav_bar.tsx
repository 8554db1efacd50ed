/*
 * Draws the bar with its back button, a title or a conversation, and buttons at the end. One
 * `onBack` serves both the button on the screen and the back button of an Android device, which
 * arrives through the native bridge.
 */
import { observer } from "mobx-react-lite";
import { useCallback, useEffect, useRef, type ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { useNativeBridgeSubscription } from "../../../core/host/use_native_bridge_subscription";
import { IconButton } from "../../../design/core/icon_button";
import { joinClasses } from "../../../design/core/join_classes";
import { BackArrow } from "../../../design/icons/back_arrow";
import { isSomethingOpen } from "../../../design/overlays/layers";
import { ScreenreaderHeader } from "../../../design/text/screenreader_header";
import { t } from "../../../strings";
import styles from "./messaging_nav_bar.module.css";

/**
 * What screen readers call the back button, by the role of whoever is signed in. Without a current
 * role it gets no label.
 */
const BACK_TEXTS = {
  teacher: "messaging:backButton.class",
  student: "messaging:backButton.class",
  org_admin: "messaging:backButton.dashboard",
  parent: "messaging:backButton.home",
} as const;

interface MessagingNavBarProps {
  onBack: () => void;
  /** Whom the conversation below is with, in place of the title. */
  conversation?: ReactNode;
  /**
   * Still read out as the heading when a conversation takes its place on the screen.
   */
  title?: string;
  /** Buttons at the end. */
  children?: ReactNode;
}

/** Stands above the list, and on phones above a conversation. */
export const MessagingNavBar = observer(function MessagingNavBar({
  onBack,
  conversation,
  title = t("messaging:messages"),
  children,
}: MessagingNavBarProps) {
  const { currentRole, isSingleUseSession } = accountStore;
  useDeviceBackButton(onBack);
  return (
    <header
      className={joinClasses(
        styles.bar,
        conversation !== undefined && styles.withConversation,
        isSingleUseSession && styles.singleUse,
      )}
    >
      <div>
        <IconButton
          color="inherit"
          aria-label={currentRole && t(BACK_TEXTS[currentRole as keyof typeof BACK_TEXTS])}
          testId=":messagingBackButton"
          onClick={onBack}
        >
          <BackArrow />
        </IconButton>
      </div>
      {conversation && <ScreenreaderHeader variant="h1" text={title} />}
      {conversation ?? <h1 className={styles.title}>{title}</h1>}
      <div className={styles.end}>{children}</div>
    </header>
  );
});

/** With nothing open above the screen, it does what the bar's button does. */
function useDeviceBackButton(onBack: () => void): void {
  // Holds the newest `onBack`, so callers may pass a new function with each render without
  // disturbing the subscription.
  const latest = useRef(onBack);
  // Without a list of dependencies it runs after each render, and a press never calls an outdated
  // `onBack`.
  useEffect(() => {
    latest.current = onBack;
  });
  // Keeps its identity for as long as the bar is there. It may do so because it reads the ref only
  // when an action arrives.
  const hear = useCallback(({ type }: { type?: string }) => {
    // Other actions may come under the same name and are left alone.
    if (type !== "backButtonPressed") return;
    // Asked at the press, not while rendering: what lies above the screen can open or close
    // without this bar being drawn again.
    if (!isSomethingOpen()) latest.current();
  }, []);
  useNativeBridgeSubscription("androidAction", hear);
}
