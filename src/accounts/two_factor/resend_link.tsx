/*
 * Shows the link that mails another code, with its presence, words and spinner taken from the
 * `MailedCode`.
 */
import { observer } from "mobx-react-lite";
import { CircularProgress } from "../../design/core/circular_progress";
import { Link } from "../../design/core/link";
import { useText } from "../../strings";
import type { MailedCode } from "./mailed_code";
import styles from "./resend_link.module.css";

export const ResendLink = observer(function ResendLink({ mailedCode }: { mailedCode: MailedCode }) {
  const t = useText("multiFactorAuth");
  // `resend` is an arrow function in a field, so it keeps its `this` when taken out like this.
  const { isExpired, isResendHidden, resend } = mailedCode;
  const { isBusy: isResending } = mailedCode.resending;
  // Absent, not just disabled, for a while after a mail. An expired code changes only the words.
  if (isResendHidden) return null;
  return (
    <Link className={styles.resend} disabled={isResending} onClick={() => void resend()}>
      {t(`multiFactorAuth:${isExpired ? "expiredResendEmail" : "resendEmail"}`)}
      {isResending && <CircularProgress size={18} aria-hidden />}
    </Link>
  );
});
