import { compareStructural, reaction } from "mobx";

/**
 * A badge is the first to hear of what others do. Whatever shows the things that it counts is renewed when one of its numbers
 * has grown. Answers the function that ends it.
 */
export function renewWithBadge(numbers: () => readonly number[], renew: () => unknown): () => void {
  return reaction(
    numbers,
    (now, before) => {
      if (now.some((number, place) => number > before[place]!)) renew();
    },
    { equals: compareStructural },
  );
}
