/** A line about the people at a school. The names stand out. */
export interface PeopleLine {
  before: string;
  names: string;
  after: string;
}

/** From here on the directory doesn't tell how many there are. */
const MANY = 20;

/**
 * A count of 0 gives undefined, so that no line is drawn. With a count but no names, the whole
 * sentence goes into before.
 */
export function describeTeachers(
  count: number,
  samples: readonly string[],
  place: string,
): PeopleLine | undefined {
  const [one, two, three] = samples;
  const known = samples.length;
  if (!count) return undefined;
  if (!known) {
    // 19 reads "19", while 20 and above read "20+".
    const number = count < MANY ? count : `${MANY}+`;
    return {
      before: `${number} ${count === 1 ? "Teacher" : "Teachers"} at ${place} school.`,
      names: "",
      after: "",
    };
  }
  const hasMore = count > known;
  let names = one!;
  // When more people follow, the "and" is left to the tail: 5 teachers with three names give "Ann,
  // Bo, Cy" and then ", and 2 more.", while 3 give "Ann, Bo, and Cy" with no tail.
  if (three) names = hasMore ? `${one}, ${two}, ${three}` : `${one}, ${two}, and ${three}`;
  else if (two) names = hasMore ? `${one}, ${two}` : `${one} and ${two}`;
  // 25 teachers with three names say "many more", not 22, as the count is inexact by then.
  const more = count < MANY ? `${count - known} more.` : "many more.";
  return {
    before: `${known === 1 ? "1 Teacher" : "Teachers"} at ${place} school: `,
    names,
    after: hasMore ? `, and ${more}` : "",
  };
}

/**
 * There is no separate count here: the length of the list is the number told, so after stays
 * empty. An empty list gives undefined.
 */
export function describeAmbassadors(people: readonly string[], place: string): PeopleLine | undefined {
  const [one, two, three] = people;
  if (!one) return undefined;
  let names = one;
  if (three) names = `${one}, ${two}, and ${three}`;
  else if (two) names = `${one} and ${two}`;
  const before = people.length === 1 ? "1 Ambassador" : `${people.length} Ambassadors`;
  return { before: `${before} at ${place} school: `, names, after: "" };
}
