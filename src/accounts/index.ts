export { AccountRedirectScreen } from "./account_redirect_screen";
