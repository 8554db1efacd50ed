import { folded } from "./search_text";

/** "Room 3" stands before "Room 12", and "2.X.4" before "2.X.12". */
export function counted(text: string): string {
  return text.replace(/\p{Nd}+/gu, (number) => number.padStart(20, "0"));
}

/** The order of classes and collections. The service sorts them by `counted(folded(name))`. */
export function compareNames(one: string, other: string): number {
  const [first, second] = [counted(folded(one)), counted(folded(other))];
  return first < second ? -1 : Number(first > second);
}

export function sortedByName<Named extends { name?: string }>(all: readonly Named[]): Named[] {
  return all.toSorted((one, other) => compareNames(one.name ?? "", other.name ?? ""));
}
