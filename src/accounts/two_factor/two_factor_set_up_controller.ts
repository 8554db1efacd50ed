/*
 * Switches the second factor on and off with the server and keeps the state of a set-up between
 * its pages. A toggle looks whether the method is on: if so, it disables it, otherwise it fetches
 * a secret or has a code mailed, and then opens the page for the code.
 * `verifyTwoFactorAuthentication` sends the typed code, and only a reply with `verified` true
 * marks the method as on. These marks live in the settings data, not here.
 */
import { computed, observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { get, getOnce, post } from "../../core/api/request";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { flash, tell } from "../../design/dialogs/ask";
import { t } from "../../strings";
import type { AccountSettingsController } from "../settings/account_settings_controller";
import { MailedCode } from "./mailed_code";

type MfaMethod = "app" | "email";

const OVERVIEW = "twoFactorAuthentication";
const SET_UP = "twoFactorAuthentication:setup";

const FLAGS = {
  app: "is_app_two_factor_authentication_enabled",
  email: "is_email_two_factor_authentication_enabled",
} as const;

interface MailReply {
  redacted_email: string;
  /** Seconds. */
  expiration_time: number;
}

/** Switches on and off that a sign-in takes a code besides the password. */
export class TwoFactorAuthenticationController {
  readonly loading = new OneAtATime();
  readonly submitting = new OneAtATime();
  @observable accessor firstTimeCode = "";
  /** What is being set up. */
  @observable accessor mfaMethod: MfaMethod = "app";
  /** Where the code went, half hidden. */
  @observable accessor redactedEmail = "";
  /** For the authenticator app. */
  @observable accessor qrCodeURI = "";
  /**
   * Fetched for the app and sent back with the first code; the set-up by mail clears it. Not
   * observable, as nothing on the page is drawn from it.
   */
  #secret: string | undefined;
  readonly mailedCode = new MailedCode(() => this.#mail());

  constructor(private readonly settings: AccountSettingsController) {}

  isEnabled(method: MfaMethod): boolean {
    return Boolean(this.settings.accountSettingsData.twoFactorAuthentication[FLAGS[method]]);
  }

  toggleAppMFA = (): Promise<void> =>
    this.isEnabled("app") ? this.#disable("app") : this.#setUp("app", () => this.#askForSecret());

  toggleEmailMFA = (): Promise<void> =>
    this.isEnabled("email")
      ? this.#disable("email")
      : this.#setUp("email", async () => {
          this.#secret = undefined;
          this.mailedCode.start(await this.#mail());
        });

  async #askForSecret(): Promise<void> {
    const { qr_uri, secret } = await get<{ qr_uri: string; secret: string }>(
      "/api/person/get_two_factor_qr_code",
    );
    this.#secret = secret;
    this.qrCodeURI = qr_uri;
  }

  /**
   * Serves the first mail and, through `mailedCode`, every further one. The answer is in seconds:
   * with 300, `MailedCode` lets the code expire after 300,000 ms.
   */
  async #mail(): Promise<number> {
    const reply = await getOnce<MailReply>("/api/person/get_two_factor_email");
    this.redactedEmail = reply.redacted_email;
    return reply.expiration_time;
  }

  async #setUp(method: MfaMethod, prepare: () => Promise<void>): Promise<void> {
    const { settings } = this;
    await this.#load(async () => {
      // Goes first, so that a failed request leaves the method, the typed code and the page as
      // they were, and the next page opens with its picture or mail ready.
      await prepare();
      runInAction(() => {
        this.firstTimeCode = "";
        this.mfaMethod = method;
      });
      // Somebody who has gone to another page during the request isn't pulled away from it.
      if (settings.page === OVERVIEW) settings.open(SET_UP);
    });
  }

  async #disable(method: MfaMethod): Promise<void> {
    await this.#load(async () => {
      await post("/api/person/disable_two_factor_authentication", { method });
      // Comes after the request: if that fails, the method stays marked as on.
      this.#setEnabled(method, false);
      void flash(t("multiFactorAuth:mfaDisabled"), 1500);
      this.settings.finish(OVERVIEW);
    });
  }

  #load(run: () => Promise<void>): Promise<void> {
    return this.loading.run(() => orTell(run()));
  }

  #setEnabled(method: MfaMethod, isEnabled: boolean): void {
    const { twoFactorAuthentication } = this.settings.accountSettingsData;
    twoFactorAuthentication[FLAGS[method]] = isEnabled;
  }

  /* The first code */

  get isCodeExpired(): boolean {
    // The method has to be asked too, because `mailedCode` outlasts a set-up by mail: its
    // `isExpired` may still be true when the app is set up next.
    return this.mfaMethod === "email" && this.mailedCode.isExpired;
  }

  @computed get isSubmitDisabled(): boolean {
    return this.isCodeExpired || this.submitting.isBusy || !this.firstTimeCode;
  }

  handleOTPChange = (code: string): void => {
    this.firstTimeCode = code;
  };

  verifyTwoFactorAuthentication = async (): Promise<void> => {
    if (this.isSubmitDisabled) return;
    // Taken before the request, so that the reply counts for the method that was sent, even if
    // another has been chosen since.
    const { mfaMethod, settings } = this;
    const params = {
      auth_code: this.firstTimeCode,
      secret: mfaMethod === "app" ? this.#secret : undefined,
      method: mfaMethod,
    };
    const reply = await this.submitting.run(() =>
      orTell(post<{ verified: boolean }>("/api/person/verify_two_factor_authentication_code", params)),
    );
    // Without a reply nothing is known about the code, so mark and page stay as they are.
    if (!reply) return;
    const isVerified = reply.verified === true;
    if (isVerified) this.#setEnabled(mfaMethod, true);
    // The mark above is set even for somebody who has left the page, as the server has accepted
    // the code. The page of success and the alert are only for those still here.
    if (settings.page !== SET_UP) return;
    if (isVerified) {
      settings.open("twoFactorAuthentication:success");
    } else {
      void tell({
        title: t("multiFactorAuth:invalidCodeAlert.title"),
        message: t("multiFactorAuth:invalidCodeAlert.message"),
      });
    }
  };
}
