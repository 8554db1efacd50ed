/*
 * A plain icon button that passes its click to the caller and keeps no state of its own; the icon
 * has no words, so the aria-label names it.
 */
import { IconButton } from "../../../design/core/icon_button";
import { More } from "../../../design/icons/more";
import { t } from "../../../strings";

/** Opens what there is to know about a conversation. */
export function InfoButton({ onClick }: { onClick: () => void }) {
  return (
    <IconButton
      color="inherit"
      aria-label={t("messaging:conversationInfoDrawer.openLabel")}
      instrument="openConversationInfoDrawer"
      testId=":msg_open_convo_info_drawer"
      onClick={onClick}
    >
      <More />
    </IconButton>
  );
}
