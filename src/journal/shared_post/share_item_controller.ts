import { observable, observableRef, runInAction } from "mobx";
import { ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import { holdApart, type Post } from "../records/posts";

/** A post for everybody who has its link, on its own or framed in another page. */
export class ShareItemV2Controller extends ScreenController {
  @observableRef accessor item: Post | null = null;
  @observable accessor hasFailed = false;

  override start(): void {
    void this.load();
  }

  readonly load = async (): Promise<void> => {
    runInAction(() => (this.hasFailed = false));
    const { item_id, share_token } = this.route.params;
    try {
      // A link that no longer works must not end the session of whoever follows it, nor ask them to sign in.
      const options = { movesNobody: true };
      const { item } = await get<{ item: ItemRecord }>("/api/item_v2", { item_id, share_token }, options);
      runInAction(() => (this.item = holdApart(item)));
    } catch {
      runInAction(() => (this.hasFailed = true));
    }
  };
}
