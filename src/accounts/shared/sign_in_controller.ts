import { observable } from "mobx";
import { isSignInPath } from "../../console/constants/routes";
import { navService } from "../../console/navigation/nav_service";
import type { PlaceState } from "../../console/router/console_location";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import {
  getLtiLaunchId,
  hasLtiRole,
  isLtiSession,
  setLtiContinueUrl,
  setLtiLaunchId,
} from "../../core/account/lti_launch";
import { makeRoom } from "../../core/account/open_account";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { flagStore } from "../../core/flags/flag_store";
import { browserHistory } from "../../core/routing/history";
import { emailNotificationService } from "../../console/navigation/email_notification_service";
import { dismissDataProtectionModal } from "../dialogs";
import { AuthServiceEvents } from "../requests/auth_service";
import { openContinuePath, readContinuePath, type ContinuePath } from "./continue_path";
import { lastTyped } from "./forgot_password";
import { keepLaunch } from "./launch_of_tab";

function isOpenedBy(personId: string | null = null): boolean {
  const { openedBy } = (browserHistory.location.state ?? {}) as PlaceState;
  return openedBy === undefined || openedBy === personId;
}

function noteOpenedBy(openedBy: string | null = null): void {
  browserHistory.replace({ ...browserHistory.location, state: { openedBy } satisfies PlaceState });
}

/** What the sign-in page and that of students share. */
export class SignInController extends ScreenController {
  /** They may say that something isn't offered, which shouldn't come and go. */
  @observable accessor hasFlags = false;
  readonly isLtiSession = isLtiSession();
  /** An account of this device signs in again. */
  readonly reLogin = Boolean(this.route.params.reLogin);
  /** To which a mail about a post went: the page of the post keeps it, or the address still has it. */
  readonly mailAddress = emailNotificationService?.emailAddress ?? this.route.params.nc_email ?? "";
  readonly givenEmail = this.route.params.email ?? this.mailAddress;
  /** With which the form begins. */
  readonly knownEmail = this.givenEmail || lastTyped.email;
  /** No other account would do, until its address turns out to have changed. Of one with a class code none is known. */
  @observable accessor isEmailFixed = this.reLogin && Boolean(this.givenEmail);
  readonly continuePath = readContinuePath(this.route.params.continueUrl);
  /** Not for who comes back to the page by which they have added theirs. */
  readonly isAddingAccount = Boolean(this.route.params.addAccount) && isOpenedBy(accountStore.personId);

  override start(): void {
    dismissDataProtectionModal();
    if (this.isAddingAccount) noteOpenedBy(accountStore.personId);
    this.onLeave(
      callbacksService.register(AuthServiceEvents.CONTINUE_URL_EVENT, (address: string) => {
        const path = readContinuePath(address);
        if (path) this.continueAt(path);
        else navService.goToAccountHome().replace();
      }),
    );
    this.#rememberLaunch();
    void this.#followFlags();
  }

  /** Unless somebody has only gone back to another of these pages, where they wouldn't see that they are signed in. */
  protected get hasGoneElsewhere(): boolean {
    return this.signal.aborted && !isSignInPath(router.location.path);
  }

  /** Inside a learning platform the way back leads to its own page, unless the person still has to choose a role. */
  get hasWayBack(): boolean {
    return window.history.length > 1 && !(this.isLtiSession && hasLtiRole());
  }

  /** Goes with all requests and addresses inside a learning platform. */
  get launchParams(): { lti_launch_id?: string } {
    return { lti_launch_id: getLtiLaunchId() ?? undefined };
  }

  protected continueAt(path: ContinuePath): void {
    openContinuePath(path, this.launchParams);
  }

  protected flagsCame(): void {}

  /** The pages of Clever and ClassLink, to which the person may go now, find it in the browser's storage. */
  #rememberLaunch(): void {
    const { continueUrl = null } = this.route.params;
    const launchId = getLtiLaunchId();
    setLtiLaunchId(launchId);
    setLtiContinueUrl(continueUrl);
    if (launchId) keepLaunch(launchId, continueUrl);
  }

  async #followFlags(): Promise<void> {
    // Whoever signs in again has a place already, which might be the one that is cleared.
    const [hasRoom] = await Promise.all([this.reLogin || makeRoom(), flagStore.whenLoaded().catch(() => {})]);
    if (this.signal.aborted) return;
    this.hasFlags = true;
    if (!hasRoom && flagStore.isOn("enable-account-switching")) {
      navService.goToPath("/switch_account").replace();
    } else {
      this.flagsCame();
    }
  }
}
