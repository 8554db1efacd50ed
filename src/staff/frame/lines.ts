/** A list as it was typed, one entry on a line. Empty lines are entries, too. */
export function linesOf(typed: string): string[] {
  return typed.split("\n").map((line) => line.trim());
}
