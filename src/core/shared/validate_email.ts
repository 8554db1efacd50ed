/** Each sign can stand in one place only: where several parts could take it, a long text would be tried for minutes. */
const EMAIL = /^[\w.\-+'&]+@[\w.\-+'&][\w\-+'&]*\.[\w.\-+'&]+$/;

export function validateEmail(text: string | null | undefined): boolean {
  return Boolean(text) && EMAIL.test(text!);
}
