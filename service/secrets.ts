import {
  createCipheriv,
  createDecipheriv,
  createHash,
  createHmac,
  randomBytes,
  randomInt,
  timingSafeEqual,
} from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";

const KEY_LENGTH = 32;
const NONCE_LENGTH = 12;
const TAG_LENGTH = 16;

/** What the service signs and seals with. The key lies beside the database, so that a copy of that alone opens nothing. */
export class Secrets {
  readonly #key: Buffer;

  constructor(file: string) {
    this.#key = readKey(file);
  }

  sign(text: string): string {
    return createHmac("sha256", this.#key).update(text).digest("base64url");
  }

  isSigned(text: string, signature: string): boolean {
    return isSameText(this.sign(text), signature);
  }

  seal(text: string): string {
    const nonce = randomBytes(NONCE_LENGTH);
    const cipher = createCipheriv("aes-256-gcm", this.#key, nonce);
    const sealed = Buffer.concat([cipher.update(text, "utf8"), cipher.final()]);
    return Buffer.concat([nonce, cipher.getAuthTag(), sealed]).toString("base64url");
  }

  /** Nothing for what another key sealed. */
  unseal(sealed: string): string | undefined {
    const bytes = Buffer.from(sealed, "base64url");
    const nonce = bytes.subarray(0, NONCE_LENGTH);
    try {
      const decipher = createDecipheriv("aes-256-gcm", this.#key, nonce);
      decipher.setAuthTag(bytes.subarray(NONCE_LENGTH, NONCE_LENGTH + TAG_LENGTH));
      return (
        decipher.update(bytes.subarray(NONCE_LENGTH + TAG_LENGTH), undefined, "utf8") + decipher.final("utf8")
      );
    } catch {
      return undefined;
    }
  }
}

function readKey(file: string): Buffer {
  // A full disk may have kept an earlier start from writing all of it, and anybody can sign with an empty one.
  const stored = existsSync(file) && readFileSync(file);
  if (stored && stored.length === KEY_LENGTH) return stored;
  const key = randomBytes(KEY_LENGTH);
  writeFileSync(file, key, { mode: 0o600 });
  return key;
}

/** Takes the same time whatever differs. */
export function isSameText(one: string, other: string): boolean {
  const [a, b] = [Buffer.from(one), Buffer.from(other)];
  return a.length === b.length && timingSafeEqual(a, b);
}

/** What to store of a long random token, so that a stolen database opens nothing. Guessable texts need more than this. */
export function hashToken(token: string): string {
  return createHash("sha256").update(token).digest("hex");
}

export const DIGITS = "0123456789";

/** Without the letters and digits that children mix up. */
export const READABLE = "ABCDEFGHJKMNPQRSTUVWXYZ23456789";

export function randomText(length: number, characters: string): string {
  return Array.from({ length }, () => characters[randomInt(characters.length)]).join("");
}
