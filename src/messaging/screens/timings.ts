import { useEffect, useRef, useState } from "react";
import type { Timing } from "../../core/api/service_timing";
import { queryPreservingHistory } from "../../core/routing/history";
import { useIsWidescreen } from "../../design/theme/use_is_widescreen";

type MessagingTimingName =
  | "conversationListLoading"
  | "conversationListLoaded"
  | "auditConversationListLoading"
  | "auditConversationListLoaded"
  | "conversationLoaded"
  | "auditConversationLoaded"
  | "loadMatchingConversation"
  | "searchPeopleRecipients"
  | "startNewConversationTime"
  | "sendMessageToExistingConversation";

/** They tell how long the first sight of a list takes. Whoever comes back finds it there. */
const ONCE_PER_PAGE = /ListLoad/;
const reported = new Set<MessagingTimingName>();
let openedAt: number | undefined;

/** Tells the monitoring, where the session is watched, how long somebody had to wait. */
function recordMessagingTiming(name: MessagingTimingName, start: number, detail?: Timing): void {
  if (ONCE_PER_PAGE.test(name) && reported.has(name)) return;
  reported.add(name);
  performance.measure(name, { start, end: performance.now(), detail });
}

/** The messages open: lists count from here. */
export function markOpening(): void {
  openedAt = performance.now();
}

/** Of a list that is in sight from the beginning. */
export function useListTiming(isLoading: boolean, list: "conversationList" | "auditConversationList"): void {
  const isWidescreen = useIsWidescreen();
  const { pathname } = queryPreservingHistory.location;
  const [isVisible] = useState(isWidescreen || !pathname.includes("/conv."));
  useEffect(() => {
    if (isVisible && openedAt !== undefined) {
      recordMessagingTiming(`${list}${isLoading ? "Loading" : "Loaded"}`, openedAt);
    }
  }, [isVisible, isLoading, list]);
}

/** How long the flag stays set; nothing if it never was, or if that brought nothing. */
export function useLoadingTiming(
  name: MessagingTimingName,
  isLoading: boolean,
  hasResult = true,
  /** Where the time went, if the service tells. */
  detail?: Timing,
): void {
  const start = useRef<number>(undefined);
  useEffect(() => {
    if (isLoading) start.current = performance.now();
    else if (start.current !== undefined && hasResult) {
      recordMessagingTiming(name, start.current, detail);
      start.current = undefined;
    }
  }, [name, isLoading, hasResult, detail]);
}

/** From the press until the service has answered. */
export async function timed<Result>(name: MessagingTimingName, work: Promise<Result>): Promise<Result> {
  const start = performance.now();
  try {
    return await work;
  } finally {
    recordMessagingTiming(name, start);
  }
}
