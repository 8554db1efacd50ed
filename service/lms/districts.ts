/*
 * Keeps which district has connected which learning platform, where a platform is a pair of issuer
 * and client id. An administrator first calls createConfig, after which platformConfig hands out
 * the set-up document for that district; registerPlatform then stores the pair that the platform
 * was given. Launches look the pair up with registeredDistrict, which refuses those it doesn't
 * find.
 */
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { NotFound, overtaken, refused } from "../http/errors";
import type { PersonSession } from "../rights";
import { administeredDistrict } from "../people/administered_district";
import type { CustomClaims } from "./claims";
import { publicKey } from "./signed_messages";

/** The platforms of a district, as "issuer:::client id"; the newest first. */
export function platformsOf(db: Database, districtId: string): string[] {
  // Where two registrations have the same create_date, the higher rowid comes first.
  return db.column(
    `SELECT issuer || ':::' || client_id AS platform FROM lms_registration
       WHERE district_id = @districtId ORDER BY create_date DESC, rowid DESC`,
    { districtId },
  );
}

/** The district that has connected the platform. */
export function registeredDistrict(db: Database, issuer: string, clientId: string | undefined): string {
  // It throws instead of answering undefined, so a caller such as beginLaunch can use it as a mere
  // check and ignore the result.
  const registered = db.get<{ district_id: string }>(
    "SELECT district_id FROM lms_registration WHERE issuer = @issuer AND client_id = @clientId",
    { issuer, clientId },
  );
  if (registered) return registered.district_id;
  throw refused(
    "Your learning platform isn't connected to Kivora",
    "Your district's administrator can connect it on Kivora's page for the district.",
  );
}

export function isWebAddress(text: string): boolean {
  // The order matters: new URL throws on text that it can't parse. "javascript:alert(1)" does
  // parse, but its protocol is neither "http:" nor "https:".
  return URL.canParse(text) && /^https?:$/.test(new URL(text).protocol);
}

export function createConfig(request: ApiRequest<PersonSession>): void {
  const { service, db } = request;
  db.put("lms_config", { district_id: administeredDistrict(request), create_date: service.now() });
}

/** The document with which a platform learns to know Kivora. It reads it without a sign-in, and nothing in it is secret. */
export function platformConfig({ service, db, parameters, context }: ApiRequest): Response {
  const district_id = parameters.text("district_id");
  // Without the row from createConfig the answer is a 404, even for a district that exists.
  if (!db.has("SELECT 1 FROM lms_config WHERE district_id = @district_id", { district_id })) {
    throw new NotFound();
  }
  // The platform sends these fields back with its launches, so a launch tells for which district
  // the set-up was made.
  const custom_fields: CustomClaims = { district_id };
  const launchPage = `${service.pageOrigin}/#/lti/login`;
  return context.json({
    title: "Kivora",
    description: "Students show what they know, and teachers see how they think.",
    oidc_initiation_url: `${service.pageOrigin}/api/lti/begin`,
    target_link_uri: launchPage,
    messages: ["LtiResourceLinkRequest", "LtiDeepLinkingRequest"].map((type) => ({
      type,
      target_link_uri: launchPage,
    })),
    public_jwk: publicKey(service, "kivora"),
    custom_fields,
  });
}

interface Registration {
  issuer: string;
  client_id: string;
}

/** The administrator has set up the platform, and tells which one it is. Answers what is new. */
export function registerPlatform(request: ApiRequest<PersonSession>): Partial<Registration> {
  const { service, db, parameters } = request;
  const district_id = administeredDistrict(request);
  const client_id = parameters.text("client_id").trim();
  const address = parameters.text("domain_url").trim();
  // This comes after trimming, so a client id of blanks alone is refused too.
  if (!client_id || !isWebAddress(address)) {
    throw refused("This is no address of a learning platform", "It begins with https://");
  }
  // People copy the address of the page on which they are.
  const registration = { issuer: new URL(address).origin, client_id };
  // The look-up and the write belong together; otherwise two districts could both find the pair
  // free, and one would overwrite or break the other's registration.
  return db.transaction(() => {
    const known = db.get<{ district_id: string }>(
      "SELECT district_id FROM lms_registration WHERE issuer = @issuer AND client_id = @client_id",
      registration,
    );
    if (known && known.district_id !== district_id) {
      throw overtaken("Another district has connected this platform", "Please check the client ID.");
    }
    // The same district may register a pair again. That gives it a new create_date, which
    // platformsOf sorts by.
    db.put("lms_registration", { ...registration, district_id, create_date: service.now() });
    // An empty object tells the caller that the pair was there before.
    return known ? {} : registration;
  });
}
