import { lazyComponent } from "../core/utils/load_on_demand";

export const AccountRedirectScreen = lazyComponent(() => import("./account_redirect_screen"));
