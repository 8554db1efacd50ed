/** Arabic and Persian keyboards have digits of their own. */
export function withLatinDigits(text: string): string {
  // Their blocks begin at round numbers, so that the last four bits are the digit.
  return text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) & 15));
}
