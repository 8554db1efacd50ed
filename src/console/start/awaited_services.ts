import { services } from "../services";

/** What the start asks of services that are still to come; goes with the last of them. */
interface AwaitedServices {
  accountService: {
    logout(options?: { reason?: string }): Promise<void>;
    isNewTeacherAccount: boolean;
    logOutAndTakeToLoginPageWithMessage(message: string): void;
  };
  navService: {
    logoutUserWithoutAccess(): void;
    goToAccountHomeWithoutAccess(): void;
  };
  locationService: {
    isCountryAGoogleBlockedCountries(): boolean;
    asyncUpdateLocationData(): Promise<unknown>;
  };
}

export const awaited = services as unknown as AwaitedServices;
