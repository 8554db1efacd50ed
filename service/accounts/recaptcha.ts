import { randomBytes } from "node:crypto";
import type { Service } from "../service";

/** Seconds, as with the real service. */
const TOKEN_LIVES = 120;

/** Tokens that have paid for a guess, until they would have expired anyway. */
const usedTokens = new Set<string>();

/** Played by the local pages in `outside`. */
export function newRecaptchaToken({ secrets, now }: Service): string {
  const text = `${Math.ceil(now() + TOKEN_LIVES)}.${randomBytes(12).toString("hex")}`;
  return `${text}.${secrets.sign(`recaptcha ${text}`)}`;
}

export function isRecaptchaToken({ secrets, now }: Service, token: string | undefined): boolean {
  const [expires = "", id = "", signature = ""] = token?.split(".") ?? [];
  return (
    secrets.isSigned(`recaptcha ${expires}.${id}`, signature) &&
    Number(expires) > now() &&
    !usedTokens.has(token!)
  );
}

/**
 * A right or a wrong guess uses up the token. A sign-in that only asks for a further step doesn't: the page sends
 * the same token again with that step.
 */
export function useRecaptchaToken(token: string | undefined): void {
  if (!token) return;
  usedTokens.add(token);
  setTimeout(() => usedTokens.delete(token), TOKEN_LIVES * 1000).unref();
}
