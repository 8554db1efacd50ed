import type { ServerParams } from "../../console/requests/server_service";
import { services } from "../../console/services";

/** Tells from where somebody came to their account. */
export function withSignupSource(params: ServerParams = {}): ServerParams {
  const source = services.router.current?.params.ref;
  return source ? { ...params, signup_source: source } : params;
}
