import { useEffect, useState } from "react";

export function useWindowFocus(): boolean {
  const [hasFocus, setHasFocus] = useState(true);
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
