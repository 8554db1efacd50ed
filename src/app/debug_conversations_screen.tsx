/*
 * Asks for the conversations once after mounting and prints the reply as indented JSON, with a
 * spinner until it is there. A failure goes to a dialog whose answer decides between another try
 * and the root.
 */
import { useEffect, useState } from "react";
import type { ApiError } from "../core/api/api_error";
import { gqlPost } from "../core/api/gql_post";
import { queryPreservingHistory } from "../core/routing/history";
import { tellApiError } from "../design/dialogs/tell_api_error";
import { FullScreenSpinner } from "../design/core/full_screen_spinner";

/**
 * Edges come in several types, and each fragment picks the fields of one. The whole reply is
 * printed, so a field added here shows up without any other change.
 */
const DEBUG_CONVERSATIONS = `
  query {
    getCount(input: { field: "total" }) {
      ... on CountPayload { count }
    }
    person(input: {}) {
      ... on PersonPayload {
        person {
          conversationsConnection {
            edges {
              ... on ConversationRecipientEdge {
                conversation {
                  id
                  createDate
                  lastUpdated
                  readStatus { unreadCount lastSeen lastSeenMessageId }
                  messagesConnection { edges { message { id createDate content } } }
                  readConnection { edges { personId lastSeenMessageId } }
                }
              }
              ... on ConversationPeopleEdge { personId }
              ... on ConversationClassesEdge { classId roles }
            }
          }
        }
      }
    }
  }
`;

async function load(show: (data: unknown) => void): Promise<void> {
  try {
    show((await gqlPost({ query: DEBUG_CONVERSATIONS })).data);
  } catch (error) {
    // A retry calls load again with the same `show`, so a later success still fills the screen.
    // The answer "retry" must not lead away from it.
    const action = await tellApiError(error as ApiError, { retry: () => load(show) });
    // Without the conversations there is nothing to stay for, and the way to the sign-in begins at the root.
    if (action && action !== "retry") queryPreservingHistory.replace("/");
  }
}

/** Shows what the service holds of the signed-in person's conversations. */
export default function DebugConversationsScreen() {
  const [data, setData] = useState<unknown>();
  // `void` keeps the promise from React, which takes what an effect returns for its cleanup
  // function.
  useEffect(() => void load(setData), []);
  if (!data) return <FullScreenSpinner />;
  return <pre>{JSON.stringify(data, null, 2)}</pre>;
}
