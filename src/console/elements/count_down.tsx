import { useEffect, useState } from "react";
import { useText, type TextKey } from "../../strings";
import { formatDate } from "../../strings/dates";

const REFRESH_MS = 500;

interface CountDownProps {
  expiration: Date;
  /** A text that holds the time as `seconds`, such as "loginCode:expiresIn". */
  translationKey?: TextKey;
}

/** The time that is left, as in "01:05"; it stays at zero. */
export function CountDown({ expiration, translationKey }: CountDownProps) {
  const t = useText();
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), REFRESH_MS);
    return () => clearInterval(timer);
  }, []);
  const left = Math.max(0, expiration.getTime() - now);
  return translationKey ? t(translationKey, { seconds: left }) : formatDate(left, "mm:ss");
}
