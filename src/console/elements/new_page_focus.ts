import { useLayoutEffect, useRef, type ReactNode } from "react";

/**
 * For the heading of a dialog or screen that shows one page after another: it takes the focus, so that the new page's name
 * is read out, and Tab goes on from there. A field of the page that has taken it already keeps it.
 */
export function useNewPageFocus(title: ReactNode) {
  const heading = useRef<HTMLHeadingElement>(null);
  useLayoutEffect(() => {
    const { activeElement: last } = document;
    // With the old page goes the button that had the focus. One beside the heading may stay, and lead on from the new page.
    const isLeft =
      !last ||
      last === document.body ||
      !last.getClientRects().length ||
      last.closest("[inert]") ||
      (last instanceof HTMLButtonElement && last.closest("header")?.contains(heading.current));
    if (isLeft) heading.current?.focus({ preventScroll: true });
  }, [title]);
  return { ref: heading, tabIndex: -1 };
}
