import { useEffect, useRef } from "react";

/** For an element that takes the focus later than it appears: each time `isWanted` becomes true. */
export function useFocusMe<Element extends HTMLElement = HTMLInputElement>(isWanted: boolean) {
  const ref = useRef<Element>(null);
  useEffect(() => {
    if (isWanted) ref.current?.focus();
  }, [isWanted]);
  return ref;
}
