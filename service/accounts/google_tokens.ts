import type { Service } from "../service";
import type { OutsideAccount } from "./outside_accounts";

const ISSUER = "https://accounts.google.com";
/** Seconds, as with real ones. */
const TOKEN_LIVES = 3600;

export interface GoogleClaims {
  iss: string;
  /** The application that the token was made for. */
  aud: string;
  sub: string;
  email: string;
  email_verified: boolean;
  given_name: string;
  family_name: string;
  exp: number;
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString("base64url");

/** A token like those of the real service, signed with the key of this one. */
export function makeIdToken({ secrets, now }: Service, account: OutsideAccount, clientId: string): string {
  const claims: GoogleClaims = {
    iss: ISSUER,
    aud: clientId,
    sub: account.id,
    email: account.email,
    email_verified: true,
    given_name: account.firstName,
    family_name: account.lastName,
    exp: Math.floor(now()) + TOKEN_LIVES,
  };
  const text = `${encode({ alg: "HS256", typ: "JWT" })}.${encode(claims)}`;
  return `${text}.${secrets.sign(text)}`;
}

/** The claims of a token that is ours to trust: signed, of this issuer, for this application, and not expired. */
export function readIdToken(service: Service, token: string, clientId: string): GoogleClaims | undefined {
  const [header = "", payload = "", signature = ""] = token.split(".");
  if (!service.secrets.isSigned(`${header}.${payload}`, signature)) return undefined;
  const claims = JSON.parse(Buffer.from(payload, "base64url").toString()) as GoogleClaims;
  const isTrusted =
    claims.iss === ISSUER && claims.aud === clientId && claims.email_verified && claims.exp > service.now();
  return isTrusted ? claims : undefined;
}
