import { useEffect, useRef, type RefObject } from "react";
import { accountStore } from "../../../core/account/account_store";
import { getLastMessage } from "../../conversations/conversation_utils";
import type { ConversationRecord } from "../../graphql/records";

/**
 * Whoever writes moves the open conversation to the top, and the list follows it there. It stays where it is when others write,
 * and when its reader has gone on to other rows: on a slow line the message arrives while they are about to press the next one.
 */
export function useOpenRowInSight(
  list: RefObject<HTMLElement | null>,
  open: ConversationRecord | undefined,
  place: number,
): void {
  const { id: newestId, authorId } = (open && getLastMessage(open)) ?? {};
  const now = { openId: open?.id, newestId, place };
  const last = useRef(now);
  useEffect(() => {
    const before = last.current;
    last.current = now;
    if (authorId !== accountStore.authUser?.person_id) return;
    const isWritten = now.openId === before.openId && newestId !== before.newestId;
    if (!isWritten || place >= before.place || !isInSight(list.current!, before.place)) return;
    if (list.current!.matches(":hover, :focus-within")) return;
    list.current!.querySelector("[data-virtuoso-scroller]")!.scrollTo(0, 0);
  });
}

/** Another row has taken its place by now. */
function isInSight(list: HTMLElement, place: number): boolean {
  const row = list.querySelector(`[data-index="${place}"]`)?.getBoundingClientRect();
  const { top, bottom } = list.getBoundingClientRect();
  return row !== undefined && row.bottom > top && row.top < bottom;
}
