import { AccountServiceEvents } from "../../console/account/account_events";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { googleApiClient } from "../google/google_api_client";

// Otherwise the next person at this device could go on with the Google account of the last. The phone app ends its
// own sign-ins.
callbacksService.register(AccountServiceEvents.LOGGED_OUT, () => {
  if (!isMobileWebviewApp()) googleApiClient.signOut().catch(() => {});
});
