export const OTHER = "other";

/** By the alphabet; what fits nowhere else comes last. */
export function sortReasons(codes: readonly string[]): string[] {
  return codes.toSorted(
    (one, other) => Number(one === OTHER) - Number(other === OTHER) || one.localeCompare(other),
  );
}

/** "grades and subjects" */
export const readable = (code: string): string => code.replaceAll("_", " ");
