import { observable, runInAction } from "mobx";
import { get, post } from "../../core/api/request";
import { LatestOnly } from "../../core/utils/latest_only";
import { MessageChoices, type MessageChoiceValues } from "../settings/message_choices";

const GROUP = { setting_group_key: "messaging" };

/** Asked for at each visit: a colleague may have changed them since the last one. */
export class DistrictSettings {
  readonly choices = new MessageChoices();
  @observable accessor isLoading = true;
  @observable accessor hasFailed = false;
  readonly #loads = new LatestOnly();

  constructor(private readonly districtId: string) {}

  async load(): Promise<void> {
    const isLatest = this.#loads.start();
    const params = { district_id: this.districtId, ...GROUP };
    const values = await get<MessageChoiceValues>("/api/district/settings", params).catch(() => undefined);
    if (!isLatest()) return;
    if (values) this.choices.take(values);
    runInAction(() => {
      this.isLoading = false;
      this.hasFailed = !values;
    });
  }

  /** Only what has changed, so that a colleague's choices stay. False when nothing was saved. */
  async save(): Promise<boolean> {
    const { choices, districtId } = this;
    const saved = choices.edited;
    const updated_settings = JSON.stringify(choices.changes);
    try {
      const query = { district_id: districtId, ...GROUP, updated_settings };
      await post("/api/district/settings", null, { query });
    } catch {
      return false;
    }
    choices.take(saved);
    return true;
  }
}
