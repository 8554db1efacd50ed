import { t } from "../../strings";
import { leadToSignIn } from "../account/sign_out";

/**
 * The service no longer knows the session: the person signs in again and comes back here. Several requests often fail
 * together, which changes nothing for whoever is on their way already.
 */
export function endInvalidSession(): void {
  leadToSignIn(t("common:requireLoginErrorMessage"));
}
