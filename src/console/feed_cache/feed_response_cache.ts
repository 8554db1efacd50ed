import type { FeatureFlagKey } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { loggingService } from "../../core/logging/logging_service";
import { clearWithUser } from "../../core/store/user_data";

type FeedCacheName = "journal" | "prompts" | "studentPrompts";
type FeedParams = Record<string, string | number | null | undefined>;

interface FeedCacheEntry {
  response: unknown;
  cacheName: FeedCacheName;
  /** Milliseconds since 1970, as the other time. */
  expirationTime: number;
  createdAt: number;
}

const entries = new Map<string, FeedCacheEntry>();
/** When each cache was emptied last, on the clock of `performance.now()`. */
const resets = new Map<FeedCacheName, number>();

/** The first page of a feed that was on show a moment ago, so that going back draws it at once. */
export function getResponse<Response>(cacheName: FeedCacheName, params: FeedParams): Response | undefined {
  const key = keyOf(cacheName, params);
  const entry = entries.get(key);
  const isFresh = entry !== undefined && entry.expirationTime >= Date.now();
  if (!isFresh) entries.delete(key);
  loggingService.info(`${cacheName} feed cache get result`, {
    hit: isFresh,
    age: entry && Date.now() - entry.createdAt,
  });
  return isFresh ? (entry.response as Response) : undefined;
}

/**
 * Keeps a page for so many milliseconds, and not at all without a number. `askedAt` is `performance.now()` of the
 * moment when the service was asked: what the page says may have changed since.
 */
export function setResponse(
  cacheName: FeedCacheName,
  params: FeedParams,
  response: unknown,
  { timeToLive, askedAt }: { timeToLive: number | undefined; askedAt: number },
): void {
  if (!timeToLive || timeToLive < 0 || askedAt <= (resets.get(cacheName) ?? -1)) return;
  const createdAt = Date.now();
  const entry = { response, cacheName, createdAt, expirationTime: createdAt + timeToLive };
  entries.set(keyOf(cacheName, params), entry);
}

/** The first page of a feed, which the way back shows at once. The flag says for how many seconds it is kept. */
export function keptPage<Page>(cacheName: FeedCacheName, params: FeedParams, lifetime: FeatureFlagKey) {
  return {
    read: () => getResponse<Page>(cacheName, params),
    async keep(request: Promise<Page>): Promise<Page> {
      const askedAt = performance.now();
      const page = await request;
      const timeToLive = Number(flagStore.value(lifetime)) * 1000;
      setResponse(cacheName, params, page, { timeToLive, askedAt });
      return page;
    },
  };
}

export function reset(cacheNames: FeedCacheName[] = ["journal", "prompts", "studentPrompts"]): void {
  for (const name of cacheNames) resets.set(name, performance.now());
  for (const [key, { cacheName }] of entries) if (cacheNames.includes(cacheName)) entries.delete(key);
}

function keyOf(cacheName: FeedCacheName, params: FeedParams): string {
  const values = Object.keys(params)
    .sort()
    .map((name) => params[name] ?? "");
  return [cacheName, ...values].join("::");
}

clearWithUser({ clearUserData: reset, clearRoleData: reset });
