import type { MiddlewareHandler } from "hono";
import { bodyLimit } from "hono/body-limit";

/** For addresses outside of /api/, which reads its parameters within limits of its own. */
export function limitBody(most: number): MiddlewareHandler {
  return bodyLimit({
    maxSize: most,
    onError: (context) => context.text("That is too much at once.", 413),
  });
}
