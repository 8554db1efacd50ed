import { randomBytes } from "node:crypto";
import { markBrowser } from "../accounts/launches";
import type { ApiRequest } from "../http/api";
import { DEMO_PLATFORM } from "./demo";
import { registeredDistrict } from "./districts";

/** Seconds that a platform has to say who somebody is, and that its message holds. */
export const MESSAGE_LIVES = 300;

/**
 * A platform first leads people here. From now on the launch belongs to their browser, whoever else gets its address, and
 * the platform says to whomever it knows in that browser who they are.
 */
export function beginLaunch({ service, parameters, context }: ApiRequest): Response {
  const [issuer, client_id] = [parameters.text("iss"), parameters.text("client_id")];
  registeredDistrict(service.db, issuer, client_id);
  const visit = randomBytes(16).toString("hex");
  markBrowser(service, context, visit);
  const question = new URLSearchParams({
    scope: "openid",
    response_type: "id_token",
    response_mode: "query",
    prompt: "none",
    client_id,
    redirect_uri: `${service.pageOrigin}/#/lti/login`,
    login_hint: parameters.text("login_hint"),
    lti_message_hint: parameters.optionalText("lti_message_hint") ?? "",
    state: visit,
    nonce: visit,
  });
  // All platforms are played by the same page here.
  return context.redirect(`${service.filesOrigin}${DEMO_PLATFORM.authorizePath}?${question}`);
}
