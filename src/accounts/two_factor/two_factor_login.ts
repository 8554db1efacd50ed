import { computed, observable } from "mobx";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { MailedCode } from "./mailed_code";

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
  readonly mailedCode?: MailedCode;
  #submission?: ReturnType<typeof setTimeout>;

  constructor(private readonly props: TwoFactorLoginProps) {
    const { expirationTime, resendEmail } = props;
    if (resendEmail) this.mailedCode = new MailedCode(() => resendEmail().then(() => expirationTime));
  }

  /** Answers the function that ends it. */
  start = (): (() => void) => {
    this.mailedCode?.start(this.props.expirationTime);
    return () => {
      this.mailedCode?.stop();
      clearTimeout(this.#submission);
    };
  };

  @computed get isSubmitDisabled(): boolean {
    return this.mailedCode?.isExpired || this.isSubmitting || !this.code;
  }

  setCode = (code: string): void => {
    this.code = code;
  };

  submitCode = (): void => {
    if (this.isSubmitDisabled) return;
    this.isSubmitting = true;
    this.#submission = setTimeout(() => this.props.dialog.close(this.code), SUBMIT_DELAY_MS);
  };
}
