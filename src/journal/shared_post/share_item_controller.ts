import { ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import { Loaded } from "../../core/store/loaded";
import { holdApart } from "../records/posts";

/** A post for everybody who has its link, on its own or framed in another page. */
export class ShareItemV2Controller extends ScreenController {
  readonly post = new Loaded(async () => {
    const { item_id, share_token } = this.route.params;
    // A link that no longer works must not end the session of whoever follows it, nor ask them to sign in.
    const options = { movesNobody: true };
    const { item } = await get<{ item: ItemRecord }>("/api/item_v2", { item_id, share_token }, options);
    return holdApart(item);
  });
}
