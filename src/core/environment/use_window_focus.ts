import { useEffect, useState } from "react";

const isInSight = () => document.visibilityState === "visible";

/** Whoever opens a page looks at it, unless it opens in a tab behind. */
export function useWindowFocus(): boolean {
  const [hasFocus, setHasFocus] = useState(isInSight);
  useEffect(() => {
    const focus = () => setHasFocus(true);
    const blur = () => setHasFocus(false);
    // Within the phone app a page isn't always told of its focus.
    const follow = () => setHasFocus(isInSight());
    window.addEventListener("focus", focus);
    window.addEventListener("blur", blur);
    document.addEventListener("visibilitychange", follow);
    return () => {
      window.removeEventListener("focus", focus);
      window.removeEventListener("blur", blur);
      document.removeEventListener("visibilitychange", follow);
    };
  }, []);
  return hasFocus;
}
