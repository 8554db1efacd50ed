import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { decode } from "../../core/routing/match_path";
import { readSearch, type SearchParams } from "../../console/router/search";

export interface ContinuePath {
  path: string;
  search: SearchParams;
}

/**
 * Where a sign-in leads afterwards. The address may come encoded once more, as learning platforms send it. It only
 * ever is one of our own screens, and none that signs out or in.
 */
export function readContinuePath(address: string | null | undefined): ContinuePath | undefined {
  const decoded = address?.startsWith("/") ? address : decode(address ?? "");
  if (!decoded.startsWith("/") || !router.canReturnTo(decoded)) return undefined;
  const [path = "", search = ""] = decoded.split("?");
  return { path, search: readSearch(search) };
}

/** The way back leads past the sign-in. A refusal there won't lead here and back again. */
export function openContinuePath(
  { path, search }: ContinuePath,
  further: Record<string, string | undefined> = {},
): void {
  navService.goToPath(path, false, { ...search, ...further, used_continue_url: "1" }).replace();
}
