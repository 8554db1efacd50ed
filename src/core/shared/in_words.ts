/** A code as people read it: "updating_skills" becomes "Updating skills". */
export function inWords(code: string): string {
  return code.charAt(0).toUpperCase() + code.slice(1).replaceAll("_", " ");
}
