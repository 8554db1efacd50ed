import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { messagingGraphqlClient } from "../../core/api/messaging_graphql_client";
import { messagingCounts } from "../graphql/count_documents";
import { ask } from "../graphql/ask";
import { retryQuietly, WatchedRequest } from "../graphql/watched_request";
import styles from "./ended_sign_in.module.css";
import { RequestError } from "./request_error";

/**
 * Nothing new would arrive any more once the sign-in has ended elsewhere, as with a new password: offers another one. Meanwhile
 * the next person at the device reads no messages behind the question.
 */
export const EndedSignIn = observer(function EndedSignIn() {
  const [check] = useState(() => new WatchedRequest());
  const { isRefused } = messagingGraphqlClient;
  useEffect(() => retryQuietly(check), [check]);
  useEffect(() => {
    // The answer tells why. Whoever signs out in another tab is on their way already.
    if (isRefused) void check.run(() => ask(messagingCounts));
  }, [isRefused, check]);
  if (check.error?.suggestedAction !== "logout") return null;
  return (
    <>
      <div className={styles.ended} />
      <RequestError request={check} />
    </>
  );
});
