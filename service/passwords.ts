import { randomBytes, scryptSync, timingSafeEqual } from "node:crypto";

const KEY_LENGTH = 32;

export function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString("base64")}:${scryptSync(password, salt, KEY_LENGTH).toString("base64")}`;
}

export function isPassword(password: string, hash: string | null | undefined): boolean {
  const [salt, key] = (hash ?? "").split(":");
  if (!salt || !key) return false;
  return timingSafeEqual(
    scryptSync(password, Buffer.from(salt, "base64"), KEY_LENGTH),
    Buffer.from(key, "base64"),
  );
}
