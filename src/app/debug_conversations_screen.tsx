import { useEffect } from "react";
import { gqlPost } from "../core/api/gql_post";
import { useLatestRun } from "../core/api/use_request";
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
  const { run, data, isLoading } = useLatestRun<unknown, []>(
    () => gqlPost({ query: DEBUG_CONVERSATIONS }, true),
    () => [],
  );
  useEffect(() => run(), [run]);
  // Without the conversations there is nothing to stay for, and the way to the sign-in begins at the root.
  const onClose = (buttonId: string) => buttonId !== "retry" && queryPreservingHistory.replace("/");
  useApiErrorAlert("userAction", data?.error, { ...data, onClose });
  if (isLoading || !data) return <FullScreenSpinner debugMessage="conversations" />;
  return <pre>{JSON.stringify(data.result, null, 2)}</pre>;
}
