import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CountDown } from "../../console/elements/count_down";
import { copyToClipboard } from "../../core/environment/clipboard";
import { ButtonBase } from "../../design/core/button_base";
import { flash } from "../../design/dialogs/ask";
import { Refresh } from "../../design/icons/refresh";
import { t } from "../../strings";
import styles from "./login_code.module.css";

/** A code that ends sooner shows the minutes it has left, others their date. */
const COUNTED_DOWN_MS = 100 * 60_000;

interface LoginCodeProps {
  code?: string;
  expirationDate?: Date;
  refreshCodeFn?: () => void;
}

/** A code that a class types. A press copies it; when it has ended, a press gets the next one. */
export const LoginCode = observer(function LoginCode({
  code,
  expirationDate,
  refreshCodeFn,
}: LoginCodeProps) {
  const isOver = useIsOver(expirationDate);
  const [countsDown] = useState(
    () => expirationDate !== undefined && expirationDate.getTime() - Date.now() < COUNTED_DOWN_MS,
  );
  const copy = async () => {
    await copyToClipboard(code!);
    void flash(t("loginCode:copied"), 1000);
  };
  return (
    <div className={styles.holder}>
      {code && !isOver ? (
        <div className={styles.code}>
          <span className={styles.letters}>{code}</span>
          <ButtonBase aria-label="Copy Class Text Code" className={styles.copy} onClick={() => void copy()}>
            {t("loginCode:copy")}
          </ButtonBase>
        </div>
      ) : (
        <ButtonBase disabled={!refreshCodeFn} className={styles.code} onClick={refreshCodeFn}>
          {t("loginCode:codeExpired")}
          {refreshCodeFn && (
            <span className={styles.action}>
              <Refresh size={18} /> {t("loginCode:refresh")}
            </span>
          )}
        </ButtonBase>
      )}
      {expirationDate && (
        <div className={styles.time}>
          {countsDown ? (
            <CountDown expiration={expirationDate} translationKey="loginCode:expiresIn" />
          ) : (
            t("loginCode:expires", { date: expirationDate })
          )}
        </div>
      )}
    </div>
  );
});

/** Changes by itself when the time has come. */
export function useIsOver(date?: Date): boolean {
  const [now, setNow] = useState(Date.now);
  const end = date?.getTime();
  useEffect(() => {
    if (end === undefined) return undefined;
    const timer = setTimeout(() => setNow(Date.now()), Math.max(0, end - Date.now()));
    return () => clearTimeout(timer);
  }, [end]);
  return end !== undefined && end <= now;
}
