const ARABIC_DIGITS = /[\u0660-\u0669\u06f0-\u06f9]/g;
const DIRECTION_MARKS = /[\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/**
 * A code or telephone number as everybody writes it. Arabic and Persian keyboards have digits of their own, and numbers
 * copied from an address book bring marks along that nobody sees.
 */
export function plainNumber(typed: string): string {
  return typed
    .replace(ARABIC_DIGITS, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(DIRECTION_MARKS, "");
}
