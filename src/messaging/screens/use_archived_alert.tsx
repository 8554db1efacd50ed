/*
 * Works out from the flag, the person's conversations and the account whether the alert is due,
 * and shows it from an effect. Accepting notes the hint on the account, which makes the condition
 * false again.
 */
import { useEffect } from "react";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { choose } from "../../design/dialogs/ask";
import { t } from "../../strings";
import { conversations } from "../conversations/conversations";
import { noteSeenHint } from "../seen_hints";

/** Among the hints that an account has seen. */
const HINT = "ARCHIVED_CONVS_INFO";

/** Says once where archived messages have gone. For an `observer`. */
export function useArchivedAlert(): void {
  const { authUser, isSingleUseSession } = accountStore;
  // The strict comparison with false matters: while the account or its list of hints is absent,
  // the result is undefined, and nothing is shown.
  const isDue =
    flagStore.isOn("gc-archived-conversations-modal") &&
    conversations.person?.hasArchivedConversations === true &&
    !isSingleUseSession &&
    authUser?.seen_feature_nux?.includes(HINT) === false;
  useEffect(() => {
    if (isDue) void tellWhereTheyAre();
  }, [isDue]);
}

async function tellWhereTheyAre(): Promise<void> {
  const answer = await choose(
    {
      title: { i18nKey: "messaging:archivedConversationsAlert.title" },
      message: (
        <>
          <img src="/images/drawings/archived.svg" alt="" width={160} height={160} />
          <br />
          {t("messaging:archivedConversationsAlert.message")}
        </>
      ),
      isTracked: true,
      closesOnBackdrop: false,
    },
    {
      accept: {
        text: t("messaging:archivedConversationsAlert.accept"),
        tone: "NEUTRAL",
        testId: ":accept-archived-conversations-alert-btn",
      },
    },
  );
  // Without an answer the hint stays unnoted, so the alert can come again at a later mount.
  if (answer) await noteSeenHint(HINT);
}
