import { observable, runInAction } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { RESEND_MFA_EMAIL_CODE_DELAY } from "../../core/utils/constants";
import { OneAtATime } from "../../core/utils/one_at_a_time";

/** A code on its way to somebody's inbox: it ends after a while, and another one can be sent, though not at once. */
export class MailedCode {
  @observable accessor isExpired = false;
  readonly resending = new OneAtATime();
  @observable accessor isResendHidden = false;
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();

  /** `send` mails another code, and answers how many seconds it lives. */
  constructor(private readonly send: () => Promise<number | undefined>) {}

  /** The code has just been mailed. */
  start(seconds: number | undefined): void {
    this.stop();
    if (!seconds) return;
    runInAction(() => {
      this.isExpired = false;
      this.isResendHidden = true;
    });
    this.#after(seconds * 1000, () => (this.isExpired = true));
    this.#after(RESEND_MFA_EMAIL_CODE_DELAY, () => (this.isResendHidden = false));
  }

  stop(): void {
    this.#timers.forEach(clearTimeout);
  }

  resend = (): Promise<void> =>
    this.resending.run(() => this.send().then((life) => this.start(life), tellError));

  #after(milliseconds: number, change: () => unknown): void {
    this.#timers.add(setTimeout(() => runInAction(change), milliseconds));
  }
}
