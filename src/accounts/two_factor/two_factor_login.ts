import { computed, observable, runInAction } from "mobx";
import type { OpenDialog } from "../../console/dialogs/dialog_list";
import { services } from "../../console/services";
import type { ErrorDict } from "../../core/records/errors";
import { RESEND_MFA_EMAIL_CODE_DELAY } from "../../core/utils/constants";

/** So that one sees the last digit before the dialog goes. */
const SUBMIT_DELAY_MS = 700;

export interface TwoFactorLoginProps {
  dialog: OpenDialog<string>;
  mfaMethod: "email" | "app";
  /** Where the code went, half hidden. */
  redactedEmail?: string;
  /** Seconds that a mailed code lives. */
  expirationTime?: number;
  /** Mails another code. */
  resendEmail?: () => Promise<void>;
}

/** The second step of a sign-in: a code from a mail or an app. The dialog closes with it. */
export class TwoFactorLogin {
  @observable accessor code = "";
  @observable accessor isSubmitting = false;
  @observable accessor isResending = false;
  @observable accessor isCodeExpired = false;
  @observable accessor isResendHidden = false;
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();

  constructor(private readonly props: TwoFactorLoginProps) {}

  /** Answers the function that ends it. */
  start = (): (() => void) => {
    this.#startExpiration();
    return () => this.#timers.forEach(clearTimeout);
  };

  @computed get isSubmitDisabled(): boolean {
    return this.isCodeExpired || this.isSubmitting || !this.code;
  }

  get canResend(): boolean {
    return this.props.resendEmail !== undefined && !this.isResendHidden;
  }

  setCode = (code: string): void => {
    runInAction(() => (this.code = code));
  };

  submitCode = (): void => {
    if (this.isSubmitDisabled) return;
    runInAction(() => (this.isSubmitting = true));
    this.#after(SUBMIT_DELAY_MS, () => this.props.dialog.close(this.code));
  };

  resendEmail = async (): Promise<void> => {
    const { resendEmail } = this.props;
    if (!resendEmail || this.isResending) return;
    runInAction(() => (this.isResending = true));
    try {
      await resendEmail();
      this.#startExpiration();
    } catch (error) {
      void services.utilService.handleRequestError(error as ErrorDict);
    } finally {
      runInAction(() => (this.isResending = false));
    }
  };

  #startExpiration(): void {
    const { expirationTime } = this.props;
    if (!expirationTime) return;
    this.#timers.forEach(clearTimeout);
    runInAction(() => {
      this.isCodeExpired = false;
      this.isResendHidden = true;
    });
    this.#after(expirationTime * 1000, () => (this.isCodeExpired = true));
    this.#after(RESEND_MFA_EMAIL_CODE_DELAY, () => (this.isResendHidden = false));
  }

  #after(milliseconds: number, change: () => unknown): void {
    this.#timers.add(setTimeout(() => runInAction(change), milliseconds));
  }
}
