/** For `className`: gaps are skipped. */
export function joinClasses(...names: (string | false | undefined | null)[]): string {
  return names.filter(Boolean).join(" ");
}
