import { postAsUser } from "../../core/api/request_as_user";
import { Loaded } from "../../core/store/loaded";
import { clearWithUser } from "../../core/store/user_data";
import { ask, ERROR, gqlDocument } from "../graphql/ask";
import type { Item } from "../graphql/records";
import { WatchedRequest } from "../graphql/watched_request";

const itemQuery = gqlDocument<{ item: Item }>(`
  query item($itemId: String!) {
    item(input: { itemId: $itemId }) {
      __typename
      ... on ItemPayload { item { ...ItemFieldsFragment ...ItemPagesFragment } }
      ${ERROR}
    }
  }`);

/** A post that was made for a message. */
class AttachedItem {
  /** With all its pages; null once it is deleted. */
  readonly item = new Loaded<Item | null>(async () => (await ask(itemQuery, { itemId: this.itemId })).item, {
    whenNeeded: true,
  });
  readonly deletion = new WatchedRequest();

  constructor(private readonly itemId: string) {}

  /** Resolves to whether it is gone. A failure is told. */
  delete(): Promise<boolean> {
    return this.deletion.runOrTell(
      () => postAsUser("/api/item/delete", { item_id: this.itemId }),
      () => (this.item.value = null),
    );
  }
}

/** The posts of messages that aren't sent yet. */
class ItemStore {
  readonly #items = new Map<string, AttachedItem>();

  constructor() {
    clearWithUser(this);
  }

  of(itemId: string): AttachedItem {
    const item = this.#items.get(itemId) ?? new AttachedItem(itemId);
    this.#items.set(itemId, item);
    return item;
  }

  clearUserData(): void {
    this.#items.clear();
  }
}

export const itemStore = new ItemStore();
