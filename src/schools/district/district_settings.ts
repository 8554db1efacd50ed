import { get, post } from "../../core/api/request";
import { Loaded } from "../../core/store/loaded";
import { MessageChoices, type MessageChoiceValues } from "../settings/message_choices";

const GROUP = { setting_group_key: "messaging" };

export class DistrictSettings {
  readonly choices = new MessageChoices();
  /** Asked for at each visit: a colleague may have changed them since the last one. */
  readonly saved = new Loaded(
    async () => {
      const params = { district_id: this.districtId, ...GROUP };
      const values = await get<MessageChoiceValues>("/api/district/settings", params);
      this.choices.take(values);
      return values;
    },
    { whenNeeded: true },
  );

  constructor(private readonly districtId: string) {}

  /** Only what has changed, so that a colleague's choices stay. False when nothing was saved. */
  async save(): Promise<boolean> {
    const { choices, districtId } = this;
    const saved = choices.edited;
    const updated_settings = JSON.stringify(choices.changes);
    try {
      const query = { district_id: districtId, ...GROUP, updated_settings };
      await post("/api/district/settings", null, { query });
    } catch {
      choices.doubt();
      return false;
    }
    choices.take(saved);
    return true;
  }
}
