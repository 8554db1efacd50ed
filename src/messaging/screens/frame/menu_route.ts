import { useState } from "react";
import { queryPreservingHistory } from "../../../core/routing/history";
import { useLocation } from "../../../core/routing/router";
import { appendRouteComponent } from "../../../core/routing/routing_utils";

const SUFFIX = /\/menu\/?$/;
/** What the address shows open above the screen. */
const OPEN_LAYER = /\/(menu|groups|(msg|item)\/[^/]+)\/?$/;

/** Opens what has a place in the address, below that of the screen: "menu", or "msg/…". */
export function openAbove(component: string): void {
  const { pathname, search } = queryPreservingHistory.location;
  const state = { isAbove: true };
  queryPreservingHistory.push({ pathname: appendRouteComponent(pathname, component), search, state });
}

export const openMessageInfo = (messageId: string): void => openAbove(`msg/${messageId}`);

/** Whether this conversation is on show: whoever waits for something may have gone on to another one. */
export const isOnShow = (conversationId: string): boolean =>
  queryPreservingHistory.location.pathname.split("/")[2] === conversationId;

let step: Promise<void> | undefined;

/**
 * One step back. The browser takes it later, and whatever moves on next has to wait for that. Until then what it closes
 * is still there, and a second press on it means the same step.
 */
export function stepBack(): Promise<void> {
  const { pathname, search, state } = queryPreservingHistory.location;
  // A link has opened it: the screen alone didn't come before.
  if (OPEN_LAYER.test(pathname) && !(state as { isAbove?: boolean } | null)?.isAbove) {
    queryPreservingHistory.replace({ pathname: pathname.replace(OPEN_LAYER, ""), search });
    return Promise.resolve();
  }
  step ??= new Promise((resolve) => {
    const stop = queryPreservingHistory.listen(() => {
      stop();
      step = undefined;
      resolve();
    });
    queryPreservingHistory.goBack();
  });
  return step;
}

/** A reload closes the menu, whose step would stay in the way. */
export function leaveClosedMenu(): void {
  const { pathname, search } = queryPreservingHistory.location;
  if (SUFFIX.test(pathname))
    queryPreservingHistory.replace({ pathname: pathname.replace(SUFFIX, ""), search });
}

/** A menu that the phone's back button closes. */
export function useMenuRoute() {
  const [anchor, setAnchor] = useState<Element | null>(null);
  const isOnRoute = SUFFIX.test(useLocation().pathname);
  // Back has closed it: it must not open again together with the next one.
  if (!isOnRoute && anchor) setAnchor(null);

  const openMenu = (element: Element) => {
    if (!SUFFIX.test(queryPreservingHistory.location.pathname)) openAbove("menu");
    setAnchor(element);
  };
  /** Resolves when the address is the one from before. */
  const closeMenu = async () => {
    setAnchor(null);
    if (anchor && SUFFIX.test(queryPreservingHistory.location.pathname)) await stepBack();
  };
  return { openMenu, closeMenu, isMenuOpen: isOnRoute && anchor !== null, menuAnchorEl: anchor };
}

export type MenuRoute = ReturnType<typeof useMenuRoute>;
