import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";

/** As `watchPlace`, also for those who only leaf on within the library. */
export function watchPage(): () => boolean {
  const isHere = watchPlace();
  const read = () => JSON.stringify(router.location.search);
  const page = read();
  return () => isHere() && read() === page;
}
