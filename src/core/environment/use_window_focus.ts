import { useEffect, useState } from "react";

/** A page that opens in a tab behind has it later. */
export function useWindowFocus(): boolean {
  const [hasFocus, setHasFocus] = useState(() => document.hasFocus());
  useEffect(() => {
    const focus = () => setHasFocus(true);
    const blur = () => setHasFocus(false);
    window.addEventListener("focus", focus);
    window.addEventListener("blur", blur);
    return () => {
      window.removeEventListener("focus", focus);
      window.removeEventListener("blur", blur);
    };
  }, []);
  return hasFocus;
}
