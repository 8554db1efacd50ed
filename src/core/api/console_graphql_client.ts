import { reaction } from "mobx";
import { accountStore } from "../account/account_store";
import { identifyConnection } from "../account/auth_token";
import { GraphqlClient } from "./graphql_client";
import { settingsStore } from "./settings";

/** For all components but the messaging screens, which keep a client of their own. */
export const consoleGraphqlClient = new GraphqlClient(settingsStore.gqlWsUrl, identifyConnection);

// The next person must not listen on the last one's connection.
reaction(
  () => accountStore.authUser?.person_id,
  () => consoleGraphqlClient.close(),
);
