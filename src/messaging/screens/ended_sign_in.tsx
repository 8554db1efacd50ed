import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { messagingGraphqlClient } from "../../core/api/messaging_graphql_client";
import { tellApiError } from "../../design/dialogs/tell_api_error";
import { messagingCounts } from "../graphql/count_documents";
import { ask } from "../graphql/ask";
import { retryQuietly, WatchedRequest } from "../graphql/watched_request";
import styles from "./ended_sign_in.module.css";

/**
 * Nothing new would arrive any more once the sign-in has ended elsewhere, as with a new password: offers another one. From then on
 * the next person at the device reads no messages behind the question.
 */
export const EndedSignIn = observer(function EndedSignIn() {
  const [check] = useState(() => new WatchedRequest());
  const { isRefused } = messagingGraphqlClient;
  const hasEnded = check.error?.suggestedAction === "logout";
  useEffect(() => retryQuietly(check), [check]);
  useEffect(() => {
    if (!isRefused) return;
    // Once more on a device that has slept meanwhile.
    if (hasEnded) void tellApiError(check.error!);
    // The answer tells why. Whoever signs out in another tab is on their way already.
    else void check.run(() => ask(messagingCounts));
  }, [isRefused, hasEnded, check]);
  return hasEnded && <div className={styles.ended} />;
});
