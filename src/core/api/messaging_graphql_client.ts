import { identifyConnection } from "../account/auth_token";
import { GraphqlClient } from "./graphql_client";
import { settingsStore } from "./settings";

/** For the messaging screens and for whatever waits for new messages. */
export const messagingGraphqlClient = new GraphqlClient(settingsStore.gqlWsUrl, identifyConnection);
