import * as cookies from "../core/storage/cookies";

/** What the password of a protected blog has given, until the browser closes. */
export function getBlogToken(subdomain: string): string | undefined {
  const token = cookies.get(cookies.getBlogTokenCookieKey(subdomain));
  return typeof token === "string" ? token : undefined;
}

export function setBlogToken(subdomain: string, token: string): void {
  cookies.set(cookies.getBlogTokenCookieKey(subdomain), token, {
    expires: null,
    sameSite: "Lax",
    secure: window.location.protocol === "https:",
  });
}
