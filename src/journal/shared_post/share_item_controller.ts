import { observable, observableRef, runInAction } from "mobx";
import { ScreenController } from "../../console/screen";
import { updateAppConfig } from "../../console/start/app_config";
import { getAsUser } from "../../core/api/request_as_user";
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
    try {
      const { item } = await getAsUser<{ item: ItemRecord }>("/api/item_v2", { item_id, share_token });
      runInAction(() => (this.item = holdItem(item)));
      updateAppConfig({ windowTitle: getItemModalTitle(item.primary_item_type) });
    } catch {
      runInAction(() => (this.hasFailed = true));
    }
  };
}
