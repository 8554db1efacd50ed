import { useEffect, useState } from "react";
import type { ApiError } from "../core/api/api_error";
import { gqlPost } from "../core/api/gql_post";
import { queryPreservingHistory } from "../core/routing/history";
import { useApiErrorAlert } from "../design/alerts/use_api_error_alert";
import { FullScreenSpinner } from "../design/kit/full_screen_spinner";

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

/** Shows what the service holds of the signed-in person's conversations. */
export default function DebugConversationsScreen() {
  const [data, setData] = useState<unknown>();
  const [error, setError] = useState<ApiError>();
  const load = () =>
    void gqlPost({ query: DEBUG_CONVERSATIONS }).then((reply) => setData(reply.data), setError);
  useEffect(load, []);
  // Without the conversations there is nothing to stay for, and the way to the sign-in begins at the root.
  const onClose = (buttonId: string) => buttonId !== "retry" && queryPreservingHistory.replace("/");
  useApiErrorAlert("userAction", error, { retryHandler: load, onClose });
  if (!data) return <FullScreenSpinner debugMessage="conversations" />;
  return <pre>{JSON.stringify(data, null, 2)}</pre>;
}
