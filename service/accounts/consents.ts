import type { DataProtections } from "../../src/core/records/dashboard";
import { featureFlags } from "../core/feature_flags";
import type { Database } from "../database/database";
import type { Service } from "../service";

/** Countries whose law asks for consent before an account is used. "UK" is how Kivora writes the United Kingdom. */
export const DATA_PROTECTION_COUNTRIES = [
  ..."AT BE BG CY CZ DE DK EE ES FI FR GR HR HU IE IS IT LI LT LU LV MT NL NO PL PT RO SE SI SK UK".split(
    " ",
  ),
];

/** Countries from which outside analytics and Google can't be reached. */
const BLOCKED_COUNTRIES = ["CN"];

const CONSENTS = ["tos_and_privacy_policy", "parental_consent"] as const;

/** On one's own machine every visit comes from the United States, unless a flag plays another country. */
export function visitorCountry(service: Service): string {
  const country = featureFlags(service).spoof_country_of_origin;
  return typeof country === "string" && country !== "IP" ? country : "US";
}

export function isBlockedCountry(service: Service): boolean {
  return BLOCKED_COUNTRIES.includes(visitorCountry(service));
}

/**
 * The consents that the law asks for. Only those who work with students promise the parents' consent;
 * students, being children, are asked for nothing: their teacher has promised it.
 */
export function requiredConsents(service: Service, role?: string): DataProtections {
  const isAsked = role !== "student" && DATA_PROTECTION_COUNTRIES.includes(visitorCountry(service));
  return { tos_and_privacy_policy: isAsked, parental_consent: isAsked && role !== "parent" };
}

/** What somebody has not yet agreed to, or nothing when all is well. */
export function missingConsents(
  service: Service,
  role: string,
  given: string[],
): DataProtections | undefined {
  const required = requiredConsents(service, role);
  const missing = CONSENTS.filter((consent) => required[consent] && !given.includes(consent));
  return missing.length ? Object.fromEntries(missing.map((consent) => [consent, true])) : undefined;
}

export function givenConsents(db: Database, personId: string): string[] {
  return db.column("SELECT consent FROM consent WHERE person_id = @personId", { personId });
}

/** `accepted` is the page's list of consents, joined with commas. */
export function parseConsents(accepted: string | undefined): string[] {
  return CONSENTS.filter((consent) => accepted?.split(",").includes(consent));
}

export function keepConsents({ db, now }: Service, personId: string, consents: string[]): void {
  for (const consent of consents) db.put("consent", { person_id: personId, consent, give_date: now() });
}
