import { router } from "../../console/router/console_router";

/** Whether the screen below is a blog of the class. */
export function isBlogOnShow(): boolean {
  return Boolean(router.current?.pattern.startsWith("/blog/"));
}
