import { createHmac, randomBytes } from "node:crypto";
import { isSameText } from "../secrets";

/** The codes of authenticator apps: six digits that change every half minute (RFC 6238). */

const STEP = 30;
const LETTERS = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";

export function newAppSecret(): string {
  return [...randomBytes(32)].map((byte) => LETTERS[byte % 32]).join("");
}

export function appCode(secret: string, step: number): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(step));
  const digest = createHmac("sha1", decode(secret)).update(counter).digest();
  const number = digest.readUInt32BE(digest.at(-1)! & 15) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, "0");
}

export function currentStep(seconds: number): number {
  return Math.floor(seconds / STEP);
}

/** The time step whose code was typed: this one, or a neighbour for clocks that go wrong. */
export function stepOfCode(secret: string, code: string, seconds: number): number | undefined {
  const now = currentStep(seconds);
  return [now, now - 1, now + 1].find((step) => isSameText(appCode(secret, step), code));
}

/** What the app reads from the QR code. */
export function appUri(secret: string, account: string): string {
  return `otpauth://totp/${encodeURIComponent(`Kivora:${account}`)}?secret=${secret}&issuer=Kivora`;
}

function decode(secret: string): Buffer {
  const bits = Array.from(secret, (letter) => LETTERS.indexOf(letter).toString(2).padStart(5, "0")).join("");
  return Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => parseInt(byte, 2)));
}
