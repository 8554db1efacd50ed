import { folded } from "../../../../src/core/shared/search_text";

/** By the wrong name, with the right one in a second line. */
const SLIPS = [
  // A letter too many, too few or wrong: "Jon", "Carl" for Karl.
  /^(.*).?(.*)\n\1.?\2$/u,
  // Two that have changed places: "Tmo".
  /^(.*)(.)(.)(.*)\n\1\3\2\4$/u,
  // One for two, or two for one, but not at the end, where "Dave" is short for David: "Sofia", "Stephen" for Steven.
  /^(.+)(?:.(.+)\n\1..\2|..(.+)\n\1.\3)$/u,
];

/** "Rosie" for Rose, "Joey" for Joel. */
const PET_NAME = /([^a]i|ie|y)$/i;

/** Whether there was a slip in a first name. "Liz" and "Charlie" have none, though the school's register has another name. */
export function isMisspelt(name: string, registered: string): boolean {
  // The register just has more of it, as of "Ben" and "Lena", or capitals.
  if (registered.toLowerCase().includes(name.toLowerCase())) return false;
  if (PET_NAME.test(name) && !PET_NAME.test(registered)) return false;
  const both = `${folded(name)}\n${folded(registered)}`;
  return SLIPS.some((slip) => slip.test(both));
}
