import type { ReactNode } from "react";
import { choose } from "../../../design/dialogs/ask";
import { t } from "../../../strings";
import { conversationTypeOf, draftIdForConversationType } from "../../conversations/conversation_utils";
import { draftOf } from "../../drafts/draft";
import { draftRecipients } from "../../people/draft_recipients";
import { canCreateAnnouncement } from "../list/may_begin";
import styles from "./composer_area.module.css";

interface LostWords {
  title: string;
  /** Why they can't go where they were meant to. */
  reason: ReactNode;
  text: string;
  /** The post that belongs to them. */
  itemId?: string;
  isClosedToGroup?: boolean;
}

/**
 * Gives people their own words back: to write them anew, or to throw them away. Resolves to where they stand now, if
 * anywhere; `isDecided` is false as long as nobody has answered.
 */
export async function offerWords(lost: LostWords): Promise<{ isDecided: boolean; draftId?: string }> {
  const { title, reason, text, itemId, isClosedToGroup } = lost;
  const answer = await choose(
    {
      title,
      message: (
        <>
          {reason}
          <span className={styles.lost} dir="auto">
            {text || t("messaging:itemAttached")}
          </span>
        </>
      ),
      isTracked: true,
      closesOnBackdrop: false,
    },
    {
      delete: { text: t("common:delete"), tone: "DANGER", testId: ":msg-lost-words-delete" },
      write: { text: t("messaging:unsentMessage.write"), tone: "NEUTRAL", testId: ":msg-lost-words-write" },
    },
  );
  if (answer !== "write") return { isDecided: answer !== undefined };
  const type = conversationTypeOf(isClosedToGroup && canCreateAnnouncement());
  const draftId = draftIdForConversationType(type);
  const draft = draftOf(draftId);
  // The same loss may be told twice, and in every tab.
  const missing = {
    text: `\n${draft.text}\n`.includes(`\n${text}\n`) ? "" : text,
    itemId: draft.itemId ? undefined : itemId,
  };
  if (missing.text || missing.itemId) {
    // Whoever was chosen for another message must not get these words with a single press.
    draftRecipients.of(draftId).resetRecipients();
    draft.add(missing);
  }
  return { isDecided: true, draftId };
}
