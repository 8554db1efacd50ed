import { randomBytes, scrypt, scryptSync, timingSafeEqual } from "node:crypto";
import { promisify } from "node:util";

const KEY_LENGTH = 32;
const derive = promisify<string, Buffer, number, Buffer>(scrypt);

export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString("base64")}:${scryptSync(password, salt, KEY_LENGTH).toString("base64")}`;
}

/** The same for many at once: others are served meanwhile. */
export async function hashInBackground(password: string): Promise<string> {
  const salt = randomBytes(16);
  return `${salt.toString("base64")}:${(await derive(password, salt, KEY_LENGTH)).toString("base64")}`;
}

/** Takes as long for an account without a password, so that the time tells nothing. Others are served meanwhile. */
export async function isPassword(password: string, hash: string | null | undefined): Promise<boolean> {
  const [salt, key] = (hash ?? "").split(":");
  const derived = await derive(password, Buffer.from(salt ?? "", "base64"), KEY_LENGTH);
  return Boolean(key) && timingSafeEqual(derived, Buffer.from(key!, "base64"));
}
