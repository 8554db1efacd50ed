import type { ServerParams } from "../../console/requests/server_service";
import { router } from "../../console/router/console_router";

/** Tells from where somebody came to their account. */
export function withSignupSource(params: ServerParams = {}): ServerParams {
  const source = router.current?.params.ref;
  return source ? { ...params, signup_source: source } : params;
}
