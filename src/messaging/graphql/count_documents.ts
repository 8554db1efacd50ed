import type { GqlDocument } from "./ask";

// Apart from the others, as the console's own buttons need no more than these.

interface Count {
  count: number;
}
const COUNT = "__typename ... on CountPayload { count } ... on Error { debugMessage errorCode }";

export const messagingCounts: GqlDocument<Count> = `
  query messagingCounts { getCount(input: { field: "messaging" }) { ${COUNT} } }`;

/** The service pushes it at once, and then whenever it changes. */
export const unreadMessagingCount: GqlDocument<Count> = `
  subscription unreadMessagingCount { unreadMessagingCount { ${COUNT} } }`;
