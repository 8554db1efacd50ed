import { useState } from "react";
import { queryPreservingHistory } from "../../../core/routing/history";
import { useLocation } from "../../../core/routing/router";
import { appendRouteComponent } from "../../../core/routing/routing_utils";

const SUFFIX = /\/menu\/?$/;
/** What the address shows open above the screen. */
export const OPEN_LAYER = /\/(menu|groups|(msg|item)\/[^/]+)\/?$/;

let step: Promise<void> | undefined;

/**
 * One step back. The browser takes it later, and whatever moves on next has to wait for that. Until then what it closes
 * is still there, and a second press on it means the same step.
 */
export function stepBack(): Promise<void> {
  const { pathname, search } = queryPreservingHistory.location;
  // A link has opened it in a tab of its own, where nothing came before.
  if (window.history.length === 1) {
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
    const { pathname, search } = queryPreservingHistory.location;
    if (!SUFFIX.test(pathname)) {
      queryPreservingHistory.push({ pathname: appendRouteComponent(pathname, "menu"), search });
    }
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
