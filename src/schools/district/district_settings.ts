import { observable, runInAction } from "mobx";
import { get, post } from "../../core/api/request";
import { clearWithUser } from "../../core/store/user_data";
import { LatestOnly } from "../../core/utils/latest_only";
import { MessageChoices, type MessageChoiceValues } from "../settings/message_choices";

const GROUP = { setting_group_key: "messaging" };

/** By district, for the next visit to the screen. */
const known = new Map<string, MessageChoiceValues>();
clearWithUser({ clearUserData: () => known.clear() });

export class DistrictSettings {
  readonly choices = new MessageChoices();
  @observable accessor isLoading = true;
  @observable accessor hasFailed = false;
  readonly #loads = new LatestOnly();

  constructor(private readonly districtId: string) {}

  async load(): Promise<void> {
    const isLatest = this.#loads.start();
    const params = { district_id: this.districtId, ...GROUP };
    const values =
      known.get(this.districtId) ??
      (await get<MessageChoiceValues>("/api/district/settings", params).catch(() => undefined));
    if (!isLatest()) return;
    if (values) this.#take(values);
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
    this.#take(saved);
    return true;
  }

  #take(values: MessageChoiceValues): void {
    known.set(this.districtId, values);
    this.choices.take(values);
  }
}
