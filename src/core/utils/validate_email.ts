/**
 * Matches the whole text against one pattern; empty or absent text fails.
 */
const EMAIL = /^[\w.\-+'&]+@[\w.\-+'&]+\.[\w.\-+'&]+$/;

export function validateEmail(text: string | null | undefined): boolean {
  return Boolean(text) && EMAIL.test(text!);
}
