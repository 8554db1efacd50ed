import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CountDown } from "../../console/elements/count_down";
import { Show } from "../../console/elements/show";
import type { Loaded } from "../../core/store/loaded";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { copyAndSay } from "../../design/dialogs/copy_text";
import { Refresh } from "../../design/icons/refresh";
import { t } from "../../strings";
import type { ClassCode } from "./class_codes";
import styles from "./login_code.module.css";

/** A code that ends sooner shows the minutes it has left, others their date. */
const COUNTED_DOWN_MS = 100 * 60_000;

interface LoginCodeProps {
  loaded: Loaded<ClassCode>;
  /** There is another one as soon as it has ended. */
  isRenewable?: boolean;
}

/** A code that a class types, once it has come. */
export const LoginCode = observer(function LoginCode({ loaded, isRenewable }: LoginCodeProps) {
  if (loaded.isLoading) return <CircularProgress aria-label="Loading" />;
  return (
    <Show loaded={loaded}>
      {(code) => <CodeBox code={code} onRenew={isRenewable ? loaded.load : undefined} />}
    </Show>
  );
});

interface CodeBoxProps {
  code: ClassCode;
  onRenew?: () => void;
}

/** A press copies it; when it has ended, a press gets the next one. */
const CodeBox = observer(function CodeBox({ code: { text, end }, onRenew }: CodeBoxProps) {
  const isOver = useIsOver(end);
  const [countsDown] = useState(() => end.getTime() - Date.now() < COUNTED_DOWN_MS);
  return (
    <div className={styles.holder}>
      {isOver ? (
        <ButtonBase disabled={!onRenew} className={styles.code} onClick={onRenew}>
          {t("loginCode:codeExpired")}
          {onRenew && (
            <span className={styles.action}>
              <Refresh size={18} /> {t("loginCode:refresh")}
            </span>
          )}
        </ButtonBase>
      ) : (
        <div className={styles.code}>
          <span className={styles.letters}>{text}</span>
          <ButtonBase
            aria-label="Copy Class Text Code"
            className={styles.copy}
            onClick={() => void copyAndSay(text)}
          >
            {t("loginCode:copy")}
          </ButtonBase>
        </div>
      )}
      <div className={styles.time}>
        {countsDown ? (
          <CountDown expiration={end} translationKey="loginCode:expiresIn" />
        ) : (
          t("loginCode:expires", { date: end })
        )}
      </div>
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
