import { observable } from "mobx";
import { signOut } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { tellError } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { ScreenController } from "../../console/screen";
import { getLtiContinueUrl, getLtiLaunchId, setLtiContinueUrl } from "../../core/account/lti_launch";
import { post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import { flagStore } from "../../core/flags/flag_store";
import { loggingService } from "../../core/logging/logging_service";
import type { SignedInPerson } from "../../core/records/sign_in";
import { tell } from "../../design/dialogs/ask";
import { checkState } from "../requests/oauth_state";
import { forgetLaunch, launchOfTab } from "../shared/launch_of_tab";

const WENT_WRONG = "Something went wrong";

const PROVIDERS = {
  clever: { name: "Clever", url: "/api/auth/clever" },
  classlink: { name: "ClassLink", url: "/api/auth/classlink" },
} as const;

/**
 * Where Clever and ClassLink send people back to, with a code for the service. Anybody can make such an address: before
 * its code does anything, it must be the answer to a sign-in that began in this browser.
 */
export abstract class PortalReturn extends ScreenController {
  @observable accessor isLoading = true;
  protected readonly code = this.route.params.code ?? "";

  constructor(
    route: ConstructorParameters<typeof ScreenController>[0],
    private readonly provider: keyof typeof PROVIDERS,
  ) {
    super(route);
  }

  override start(): void {
    setLtiContinueUrl(launchOfTab().continueUrl);
    void this.#begin();
  }

  async #begin(): Promise<void> {
    try {
      await flagStore.whenLoaded();
    } catch {
      const { name } = PROVIDERS[this.provider];
      loggingService.log(
        `FeatureFlagsService: Unable to load Feature Flags in ${name} Authentication process.`,
      );
      this.stop("Please try logging in again. Contact Kivora if the issue persists.");
      return;
    }
    if (this.signal.aborted) return;
    switch (checkState(this.route.params)) {
      case "passed":
        await this.goOn();
        break;
      case "again":
        this.startAgain();
        break;
      default:
        await this.#leave(() =>
          this.stop(
            "The login does not seem to originate from this session. Please turn on cookies and try again.",
          ),
        );
    }
  }

  /** A sign-in that began at the provider: the page begins one of its own, which is over at once. */
  protected abstract startAgain(): void;

  /** The code is the answer to our own question. */
  protected abstract goOn(): void | Promise<void>;

  protected stop(message: string): void {
    this.isLoading = false;
    void tell({ title: WENT_WRONG, message });
  }

  /** Undefined after a refusal, which leads to the sign-in page. */
  protected async exchangeCode(params: object = {}): Promise<SignedInPerson | undefined> {
    this.isLoading = true;
    const request = { code: this.code, lti_launch_id: getLtiLaunchId(), ...params };
    forgetLaunch();
    try {
      return await post<SignedInPerson>(PROVIDERS[this.provider].url, request);
    } catch (error) {
      await this.refuse(error);
      return undefined;
    }
  }

  protected refuse = (error: unknown): Promise<void> => this.#leave(() => void tellError(error));

  /** To the sign-in page. The sign-out takes all alerts with it, so the reason comes afterwards. */
  async #leave(giveReason: () => void): Promise<void> {
    if (accountStore.isLoggedIn()) await signOut({ reason: `${this.provider} refused` });
    giveReason();
    navService.goToPath("/logout", true).replace();
  }

  /** Opens the phone app, if it is there. */
  protected linkToApp(path: string): string {
    return `${buildSettings.phoneApp.linkUrl}${path}?code=${encodeURIComponent(this.code)}`;
  }

  protected get continueUrl(): string | null {
    return getLtiContinueUrl();
  }
}
