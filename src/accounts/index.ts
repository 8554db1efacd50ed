import { lazyComponent } from "../core/utils/load_on_demand";
import "./modals";
import "./requests/auth_service";
import "./sign_out/google_sign_out";

export const AccountRedirectScreen = lazyComponent(() => import("./account_redirect_screen"));

// What else Google is used for.
export { googleApiClient } from "./google/google_api_client";
export type { GoogleAuthError } from "./google/google_auth_error";
