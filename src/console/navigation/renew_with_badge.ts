import { compareStructural, reaction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { badgeCountsService } from "./badge_counts_service";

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

/**
 * The same for a family that waits to be let in to the journal of a child, or of another one. Messages come at once, and the first
 * ones with the first child: nobody reads them beside the words that there is none.
 */
export function renewWithChildren(renew: () => unknown): () => void {
  const firstMessages = () => (accountStore.getChildrenIds().length ? 0 : badgeCountsService.unreadMessages);
  return renewWithBadge(() => [badgeCountsService.getChildrenCount(), firstMessages()], renew);
}
