import { accountStore } from "../account/account_store";
import { GraphqlClient } from "./graphql_client";
import { settingsStore } from "./settings";

/** For the messaging screens and for whatever waits for new messages. */
export const messagingGraphqlClient = new GraphqlClient(settingsStore.gqlWsUrl, () => ({
  authToken: accountStore.authToken,
  classCodeStudentId: accountStore.authUser?.person_id,
}));
