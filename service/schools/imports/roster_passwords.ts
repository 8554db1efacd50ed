/*
 * Finds the first reason why a password from a roster can't be used: it is too short, lacks a kind
 * of character, or is a well-known word in disguise.
 */
import { MIN_PASSWORD_LENGTH } from "../../../src/core/shared/password_lengths";

/** Begin with one of these, and everybody guesses the rest. */
const KNOWN = new Set(
  "password passwort passw welcome qwerty qwertz letmein iloveyou sunshine princess dragon football monkey abc abcd abcdef admin student teacher school kivora summer winter spring autumn".split(
    " ",
  ),
);

type Fault =
  | "students_with_short_password"
  | "students_with_invalid_password"
  | "students_with_known_password";

export function passwordFault(password: string): Fault | undefined {
  if (password.length < MIN_PASSWORD_LENGTH) return "students_with_short_password";
  const needed = [/\d/, /\p{Lu}/u, /\p{Ll}/u, /[^\p{L}\d\s]/u];
  if (!needed.every((kind) => kind.test(password))) return "students_with_invalid_password";
  const letters: Record<string, string> = {
    "0": "o",
    "1": "i",
    "3": "e",
    "4": "a",
    "5": "s",
    "@": "a",
    $: "s",
  };
  // Trailing signs go before digits turn into letters, or "password1" would end as "passwordi".
  // "P4ssw0rd!24" becomes "p4ssw0rd", then "password", and is known.
  const word = password
    .slice(0, 100)
    .toLowerCase()
    .replace(/[^a-z]+$/, "")
    .replaceAll(/[^a-z]/g, (sign) => letters[sign] ?? "");
  return KNOWN.has(word) ? "students_with_known_password" : undefined;
}
