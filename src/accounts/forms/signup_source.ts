import { router } from "../../console/router/console_router";
import type { Params } from "../../core/api/request";

/** Tells from where somebody came to their account. */
export function withSignupSource(params: Params = {}): Params {
  const source = router.current?.params.ref;
  return source ? { ...params, signup_source: source } : params;
}
