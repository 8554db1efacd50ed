import type { ItemRecord } from "../../../src/core/records/item";
import type { ItemRow } from "../../access/posts";
import { nextTurn } from "../../pauses";
import type { Service } from "../../service";
import { presentItems } from "../presenters";
import type { Scope } from "../scopes";

const AT_ONCE = 10;

/**
 * Whole posts, a few at a time and as they are needed, so that others are answered in between. What is deleted meanwhile, or
 * no longer for the eyes of whoever asked, is left out.
 */
export async function* presentInTurn(
  service: Service,
  ids: string[],
  { condition, values, viewerOf }: Scope,
): AsyncGenerator<ItemRecord> {
  for (let start = 0; start < ids.length; start += AT_ONCE) {
    const next = ids.slice(start, start + AT_ONCE);
    const rows = service.db.all<ItemRow>(
      `SELECT * FROM item WHERE item_id IN (SELECT value FROM json_each(@next)) AND ${condition}`,
      { ...values, next: JSON.stringify(next) },
    );
    rows.sort((one, other) => next.indexOf(one.item_id) - next.indexOf(other.item_id));
    yield* presentItems(service, rows, viewerOf, { isWhole: true });
    await nextTurn();
  }
}
