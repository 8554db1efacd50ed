/*
 * Subscribes to what the service sends for the signed-in person, hands each piece of news to the
 * function that stores it, and has the list reloaded after a gap. `hearNews` opens the
 * subscriptions and keeps their undoing in `end`, which runs when the user data is cleared. The
 * unread count is subscribed to last, and its arrival tells `Connection` that the others stand.
 * Only then, and with the page visible, does `conversations.connection` get a number and the list
 * a refresh.
 */
import { reaction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { isGqlErrorPayload } from "../../core/api/gql_error";
import { messagingGraphqlClient } from "../../core/api/messaging_graphql_client";
import { clearWithUser } from "../../core/store/user_data";
import type { GqlDocument } from "../graphql/ask";
import * as documents from "../graphql/documents";
import { retryQuietly } from "../graphql/watched_request";
import { blockedPeople, updateBlockUser } from "./blocking";
import { removeConversation, updateConversation } from "./conversation_changes";
import { conversations } from "./conversations";
import { refreshConversations } from "./list_loading";
import { storeNewMessage, updateMessage } from "./messages";
import { renewReadStatuses } from "./read_status";
import { sendLostMessages, sendOutbox } from "./sending";

let end: (() => void) | undefined;
clearWithUser({
  clearUserData() {
    end?.();
    end = undefined;
  },
});

/** From the first screen with messages on, until somebody else signs in. */
export function hearNews(): void {
  const { authUser } = accountStore;
  // While `end` is set a further call changes nothing, so no news is taken twice.
  if (end || !authUser) return;
  const variables = { personId: authUser.person_id };
  const hear = <News>(query: GqlDocument<News>, take: (news: News) => void) =>
    messagingGraphqlClient.subscribe<Record<string, News>>(
      { query, variables },
      { next: (data) => Object.values(data).forEach((news) => isGqlErrorPayload(news) || take(news)) },
    );
  const connection = new Connection();
  let lastCount = 0;
  const ends = [
    () => connection.end(),
    hear(documents.newMessages, (news) => void storeNewMessage(news)),
    hear(documents.messageUpdates, updateMessage),
    hear(documents.conversationUpdates, updateConversation),
    hear(documents.removeConversation, removeConversation),
    hear(documents.blockStatus, ({ isBlocking, ...blockUserEdge }) =>
      updateBlockUser({ isBlocked: isBlocking, blockUserEdge }),
    ),
    // The service tells this count at once. So when it comes, it hears the subscriptions before it, too.
    hear(documents.unreadMessagingCount, ({ count }) => {
      connection.stands();
      // Counts of 5 and then 3 renew the read statuses, 3 and then 5 do not. The first count is
      // held against 0 and so never does.
      if (count < lastCount) void renewReadStatuses();
      lastCount = count;
    }),
  ];
  end = () => ends.forEach((stop) => stop());
  sendOutbox();
}

/** What was sent while there was none has to be loaded: once for each connection, and not before somebody looks. */
class Connection {
  #number = 0;
  #isStanding = false;
  #hasMissed = true;

  readonly #ends = [
    reaction(
      () => messagingGraphqlClient.isConnected,
      (isConnected) => !isConnected && this.#falls(),
    ),
    listen(window, "online", () => {
      // Marks a gap even if the socket was never seen to fall, so a standing connection gets a new
      // number too.
      this.#hasMissed = true;
      sendLostMessages();
      this.#catchUp();
    }),
    listen(document, "visibilitychange", () => this.#catchUp()),
    retryQuietly(conversations.refreshRequest),
    // Until they are known, whom somebody has blocked can be read.
    retryQuietly(blockedPeople.loadRequest),
  ];

  stands(): void {
    this.#isStanding = true;
    sendLostMessages();
    this.#catchUp();
  }

  end(): void {
    this.#ends.forEach((stop) => stop());
    this.#falls();
  }

  /**
   * `#number` is kept, so `conversations.connection` goes from 1 to nothing to 2, and never
   * repeats a number within one `Connection`.
   */
  #falls(): void {
    this.#isStanding = false;
    this.#hasMissed = true;
    conversations.connection = undefined;
  }

  #catchUp(): void {
    if (!this.#isStanding || !this.#hasMissed || document.visibilityState === "hidden") return;
    // Cleared before the load starts: later counts and visibility changes then stop at the check
    // above until the next gap.
    this.#hasMissed = false;
    conversations.connection = ++this.#number;
    void refreshConversations();
  }
}

function listen(target: EventTarget, event: string, hear: () => void): () => void {
  target.addEventListener(event, hear);
  return () => target.removeEventListener(event, hear);
}
