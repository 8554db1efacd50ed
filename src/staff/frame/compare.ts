/** Numbers by their size, words by the alphabet. */
export function compare(one: string | number, other: string | number): number {
  return typeof one === "number" ? one - Number(other) : one.localeCompare(String(other));
}
