/*
 * Talks to the service about domains and their infographics, and prepares typed text for those
 * requests.
 */
import { get } from "../../core/api/request";
import type {
  DomainInfographicRequest,
  DomainRecord,
  DomainStats,
  Infographic,
} from "../../core/records/domains";

export function findDomain(domain: string | undefined): Promise<DomainRecord> {
  return get("/api/admin/util/lookup_domain", { domain });
}

/** A picture of what people at the domain do with Kivora. */
export function makeInfographic(stats: DomainStats, domain: string, title: string): Promise<Infographic> {
  // The two durations are taken out and sent as one sum: 90 and 30 seconds give a `total_audio` of
  // 120. `domain` follows the spread, so it replaces the one in `stats`.
  const { total_audio_sec, total_video_sec, ...counts } = stats;
  const params: DomainInfographicRequest = {
    ...counts,
    domain,
    total_audio: total_audio_sec + total_video_sec,
    title_str: title.trim() || undefined,
  };
  return get("/api/infographic/generate_domain_infographic", params);
}

/** They stand between commas. */
export function readAddresses(typed: string): string[] {
  return typed
    .split(",")
    .map((address) => address.trim())
    .filter(Boolean);
}
