import { useDeferredValue, type ReactNode } from "react";

/**
 * What a screen fills its frame with. The frame itself is drawn first, so that a press is answered at once, however much
 * there is to show.
 */
export function AfterFrame({ children }: { children: ReactNode }): ReactNode {
  return useDeferredValue(true, false) && children;
}
