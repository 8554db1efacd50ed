import { setImmediate } from "node:timers/promises";
import type { ItemRecord } from "../../../src/core/records/item";
import type { ItemRow } from "../../access/posts";
import type { Service } from "../../service";
import { presentItems } from "../presenters";
import type { Scope } from "../scopes";

const AT_ONCE = 10;

/** Whole posts, a few at a time and as they are needed, so that others are answered in between. */
export async function* presentInTurn(
  service: Service,
  ids: string[],
  viewerOf: Scope["viewerOf"],
): AsyncGenerator<ItemRecord> {
  for (let start = 0; start < ids.length; start += AT_ONCE) {
    const rows = service.db.all<ItemRow>(
      "SELECT item.* FROM json_each(@ids) JOIN item ON item_id = value ORDER BY key",
      { ids: JSON.stringify(ids.slice(start, start + AT_ONCE)) },
    );
    yield* presentItems(service, rows, viewerOf, { isWhole: true });
    await setImmediate();
  }
}
