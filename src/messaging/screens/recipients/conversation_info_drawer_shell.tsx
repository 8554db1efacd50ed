/*
 * Lays out the drawer on the right that describes a conversation: a close button, the large
 * picture, the name, and below them whatever the screen passes as children. Whether it is open is
 * decided by the parent, and both the drawer and its close button report through the same onClose.
 * The height and timing of the mobile keyboard are handed to the stylesheet as custom properties.
 */
import { observer } from "mobx-react-lite";
import type { CSSProperties, ReactNode } from "react";
import { mobileKeyboard } from "../../../core/environment/mobile_keyboard";
import { CloseButton } from "../../../design/core/close_button";
import { Drawer } from "../../../design/core/drawer";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { ConversationAvatarStack } from "./conversation_avatar_stack";
import styles from "./conversation_info_drawer.module.css";
import { ConversationLabel } from "./conversation_label";

interface ConversationInfoDrawerShellProps {
  conversation: Conversation;
  isDrawerOpen: boolean;
  /**
   * Passed on to the label as canEdit; left out, the name can only be read.
   */
  canEditConversationLabel?: boolean;
  onClose: () => void;
  /** What the screen adds. */
  children?: ReactNode;
}

/** Whom a conversation is with, beside it. */
export const ConversationInfoDrawerShell = observer(function ConversationInfoDrawerShell({
  conversation,
  isDrawerOpen,
  canEditConversationLabel = false,
  onClose,
  children,
}: ConversationInfoDrawerShellProps) {
  // Read during render, which is where observer notices the observable values a component depends
  // on.
  const { mobileKeyboardHeight, mobileKeyboardAnimationDuration } = mobileKeyboard;
  // The units are added here, pixels and seconds: 300 and 0.25 become "300px" and "0.25s".
  // CSSProperties does not know custom properties, hence the cast below.
  const room = {
    "--keyboardHeight": `${mobileKeyboardHeight}px`,
    "--keyboardDuration": `${mobileKeyboardAnimationDuration}s`,
  };
  return (
    <Drawer
      open={isDrawerOpen}
      anchor="right"
      onClose={onClose}
      aria-label={t("messaging:conversationInfoDrawer.openLabel")}
      style={room as CSSProperties}
      paperClassName={styles.paper}
    >
      <CloseButton
        aria-label={t("messaging:closeConversationInfo")}
        instrument="clickCloseConversationInfoButton"
        onClick={onClose}
      />
      <div className={styles.about}>
        <ConversationAvatarStack conversation={conversation} iconSize="large" />
        <ConversationLabel conversation={conversation} canEdit={canEditConversationLabel} />
      </div>
      {children}
    </Drawer>
  );
});
