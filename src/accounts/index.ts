import { lazyComponent } from "../core/utils/load_on_demand";
import "./modals";
import "./requests/auth_service";
import "./sign_out/google_sign_out";

export const AccountRedirectScreen = lazyComponent(() => import("./account_redirect_screen"));
