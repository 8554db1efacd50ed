import { runInAction } from "mobx";
import { postAsUser } from "../../core/api/request_as_user";
import { clearWithUser } from "../../core/store/user_data";
import { ask, ERROR, gqlDocument } from "../graphql/ask";
import type { Item } from "../graphql/records";
import { LoadOnce } from "../load_once";

const itemQuery = gqlDocument<{ item: Item }>(`
  query item($itemId: String!) {
    item(input: { itemId: $itemId }) {
      __typename
      ... on ItemPayload {
        item {
          ...ItemFieldsFragment
          pages {
            id linkRefId compositeImageUrl compositeImageResizableUrl compositeImageMapJson
            compositeImageSize { width height } caption audioCaptionUrl videoUrl
          }
        }
      }
      ${ERROR}
    }
  }`);

/** A post that was made for a message. */
class AttachedItem {
  /** With all its pages; null once it is deleted. */
  readonly item: LoadOnce<Item | null>;
  readonly deletion: LoadOnce<true>;

  constructor(itemId: string) {
    this.item = new LoadOnce<Item | null>(async () => (await ask(itemQuery, { itemId })).item);
    this.deletion = new LoadOnce(async () => {
      await postAsUser("/api/item/delete", { item_id: itemId });
      runInAction(() => (this.item.value = null));
      return true as const;
    });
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
