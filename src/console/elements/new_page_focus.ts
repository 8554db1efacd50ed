import { useLayoutEffect, useRef, type ReactNode } from "react";

/**
 * For the heading of a dialog or screen that shows one page after another. With the old page goes the button that had
 * the focus: the heading takes it then, so that the new page's name is read out, and Tab goes on from there.
 */
export function useNewPageFocus(title: ReactNode) {
  const heading = useRef<HTMLHeadingElement>(null);
  useLayoutEffect(() => {
    const { activeElement: last } = document;
    const isGone =
      !last || last === document.body || !last.getClientRects().length || last.closest("[inert]");
    if (isGone) heading.current?.focus({ preventScroll: true });
  }, [title]);
  return { ref: heading, tabIndex: -1 };
}
