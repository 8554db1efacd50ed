import { observable, reaction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { isGqlErrorPayload } from "../../core/api/gql_error";
import { gqlPost } from "../../core/api/gql_post";
import { messagingGraphqlClient } from "../../core/api/messaging_graphql_client";
import { flagStore } from "../../core/flags/flag_store";
import { whenIdle } from "../../core/utils/when_idle";
import { messagingCounts, unreadMessagingCount } from "../graphql/count_documents";

// Buttons all over the console show it, so nothing else of messaging is needed here.

/** Of the signed-in person, live. */
class UnreadMessages {
  /** Nothing before the first answer. What comes instead of a number changes nothing. */
  @observable accessor count: number | undefined;

  #watchers = 0;
  #end?: () => void;

  /** For as long as somebody shows it; answers the function that ends it. */
  watch(): () => void {
    if (!this.#watchers++) this.#end = this.#follow();
    return () => {
      if (!--this.#watchers) this.#end?.();
    };
  }

  #follow(): () => void {
    let endLast = () => {};
    const stop = reaction(
      () => accountStore.authUser?.person_id,
      (personId) => {
        endLast();
        this.count = undefined;
        endLast = personId ? this.#listen() : () => {};
      },
      { fireImmediately: true },
    );
    return () => {
      stop();
      endLast();
    };
  }

  #listen(): () => void {
    let isCurrent = true;
    type Answers = Record<string, { count?: number }>;
    const take = (data: Answers) => {
      const [answer] = Object.values(data);
      if (isCurrent && !isGqlErrorPayload(answer) && answer?.count !== undefined) {
        this.count = answer.count;
      }
    };
    let end = () => {};
    const follow = () => {
      if (isCurrent) end = messagingGraphqlClient.subscribe({ query: unreadMessagingCount }, { next: take });
    };
    // The socket needs a script of its own, for which nobody shall wait who has come for something else.
    gqlPost<Answers>({ query: messagingCounts })
      .then(({ data }) => take(data))
      .catch(() => {})
      .finally(() => whenIdle(follow));
    return () => {
      isCurrent = false;
      end();
    };
  }
}

export const unreadMessages = new UnreadMessages();

/** Among the hints that an account has seen. */
export const WELCOME_MESSAGE_NUX_KEY = "MESSAGING_GC_WELCOME_MESSAGE";

/** Whether newcomers find a message there that welcomes them. */
export function hasWelcomeMessage(): boolean {
  return flagStore.isOn("messaging-gc-welcome-message") && !flagStore.isOn("messaging-reply-education");
}

/** None before the service has answered: a number that jumps would look like news. For an `observer`. */
export function countUnread(): number {
  const { count } = unreadMessages;
  if (count === undefined) return 0;
  const { seen_feature_nux: seen } = accountStore.authUser ?? {};
  // The service doesn't know the welcome, and so doesn't count it.
  const hasNewWelcome = hasWelcomeMessage() && seen?.includes(WELCOME_MESSAGE_NUX_KEY) === false;
  return Math.max(count, 0) + Number(hasNewWelcome);
}
