import { SIGNED_OUT } from "../../console/account/sign_out";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { isKnownToGoogle } from "../../core/google/google_storage";
import { scriptOnDemand } from "../../core/utils/load_on_demand";

const fetchGoogle = scriptOnDemand(() => import("../../core/google/google_api_client"));

/**
 * Otherwise the next person at this device could go on with the Google account of the last. The phone app ends its own
 * sign-ins. Answers the function that ends the watch.
 */
export function signOutOfGoogleToo(): () => void {
  return callbacksService.register(SIGNED_OUT, () => {
    if (isMobileWebviewApp() || !isKnownToGoogle()) return;
    fetchGoogle()
      .then(({ googleApiClient }) => googleApiClient.signOut())
      .catch(() => {});
  });
}
