import { observable, observableRef, runInAction } from "mobx";
import { ScreenController } from "../../console/screen";
import { updateAppConfig } from "../../console/start/app_config";
import { get } from "../../core/api/rest_client";
import type { ItemRecord } from "../../core/records/item";
import { holdItem, type HeldItem } from "../records/held_item";
import { getItemModalTitle } from "../records/item_helpers";

/** A post for everybody who has its link, on its own or framed in another page. */
export class ShareItemV2Controller extends ScreenController {
  @observableRef accessor item: HeldItem | null = null;
  @observable accessor hasFailed = false;

  override start(): void {
    updateAppConfig({ showHeader: false, showUserMenu: false });
    void this.load();
  }

  /** A link that no longer works must not end the session of whoever follows it, nor ask them to sign in. */
  readonly load = async (): Promise<void> => {
    runInAction(() => (this.hasFailed = false));
    const { item_id, share_token } = this.route.params;
    const { result } = await get<{ item: ItemRecord }>("/api/item_v2", { item_id, share_token });
    if (!result) {
      runInAction(() => (this.hasFailed = true));
      return;
    }
    runInAction(() => (this.item = holdItem(result.item)));
    updateAppConfig({ windowTitle: getItemModalTitle(result.item.primary_item_type) });
  };
}
