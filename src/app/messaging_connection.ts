import { reaction } from "mobx";
import { accountStore } from "../core/account/account_store";
import { messagingGraphqlClient } from "../core/api/messaging_graphql_client";
import { settingsStore } from "../core/api/settings";
import { NativeBridge } from "../core/host/native_bridge";

/** Gateways close sockets that are silent for ten minutes. */
const PING_INTERVAL_MS = 540_000;

/** Looks after the connection over which messages arrive; it opens with the first subscription. */
export function keepMessagingConnection(): () => void {
  const ping = setInterval(() => messagingGraphqlClient.ping(), PING_INTERVAL_MS);
  const stopFollowingUser = reaction(
    () => accountStore.authUser?.person_id,
    (_personId, lastPersonId) => {
      if (lastPersonId) messagingGraphqlClient.close();
    },
  );
  const stopFollowingSettings = reaction(
    () => settingsStore.gqlEnv,
    (environment, last) => {
      if (last) messagingGraphqlClient.close();
      const { gqlHttpUrl, gqlWsUrl } = settingsStore;
      console.log(`Using ${environment} GraphQL endpoints at:\n${gqlHttpUrl}\n${gqlWsUrl}`);
    },
    { fireImmediately: true },
  );
  // While the phone app was in the background, the socket may have died without a word.
  const foreground = "applicationWillEnterForeground";
  const token = NativeBridge.subscribeToChannel(foreground, () => messagingGraphqlClient.reconnect());
  return () => {
    clearInterval(ping);
    stopFollowingUser();
    stopFollowingSettings();
    NativeBridge.unsubscribeFromChannel(foreground, token);
  };
}
