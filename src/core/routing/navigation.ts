import { tabStorage } from "../store/tab_storage";
import { queryPreservingHistory } from "./history";
import { MESSAGING_BASE_ROUTE } from "./routing_utils";

/** Where the messaging screens find the console address to which they return. */
export const WEBAPP_REFERRER_KEY = "webappReferrer";

interface ShellRoute {
  path?: string;
  /** Only its path counts, so that no address can lead away from Kivora. */
  url?: string;
  searchParams?: Record<string, string>;
}

/** Leads from a console screen to one of the shell. */
export function goToBrevolinFromWebapp({ path, url, searchParams }: ShellRoute): void {
  const pathname = url ? new URL(url).pathname : path;
  if (!pathname) throw new Error("Must provide either `path` or `url` to goToBrevolinFromWebapp");
  if (searchParams?.webappref !== undefined) tabStorage.set(WEBAPP_REFERRER_KEY, searchParams.webappref);
  queryPreservingHistory.push({ pathname, search: new URLSearchParams(searchParams).toString() });
}

export function goToMessagingFromWebapp({ path = "", searchParams }: Omit<ShellRoute, "url"> = {}): void {
  goToBrevolinFromWebapp({ path: `/${MESSAGING_BASE_ROUTE}/${path}`, searchParams });
}
