import { Loaded } from "../../core/store/loaded";
import { clearWithUser } from "../../core/store/user_data";
import { ask } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { Item, Message } from "../graphql/records";

const items = new Map<string, Loaded<Item | null>>();
clearWithUser({ clearUserData: () => items.clear() });

/**
 * The post of a message with all its pages; the message itself brings only the first. Null when it is no longer there.
 * One that has been edited is loaded anew.
 */
export function messageItemOf({ id: messageId, item }: Pick<Message, "id" | "item">): Loaded<Item | null> {
  const key = [messageId, item?.id, item?.version].join(" ");
  let load = items.get(key);
  if (!load) {
    load = new Loaded(
      async () => (await ask(documents.MessageItemQuery, { messageId })).message.item ?? null,
      { whenNeeded: true },
    );
    items.set(key, load);
  }
  return load;
}
