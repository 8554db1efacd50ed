import { get, post } from "../../core/api/request";
import { Loaded } from "../../core/store/loaded";
import { observableRef } from "mobx";
import { EditedRecord } from "../../core/store/edited_record";
import type { MessageChoiceValues } from "../../messaging";

const GROUP = { setting_group_key: "messaging" };

export class DistrictSettings {
  @observableRef accessor choices = new EditedRecord<MessageChoiceValues>({});
  /** Asked for at each visit: a colleague may have changed them since the last one. */
  readonly saved = new Loaded(
    async () => {
      const params = { district_id: this.districtId, ...GROUP };
      const values = await get<MessageChoiceValues>("/api/district/settings", params);
      this.choices = new EditedRecord(values);
      return values;
    },
    { whenNeeded: true },
  );

  constructor(private readonly districtId: string) {}

  /** Only what has changed, so that a colleague's choices stay. False when nothing was saved. */
  async save(): Promise<boolean> {
    const { choices, districtId } = this;
    const { edited } = choices;
    const updated_settings = JSON.stringify(choices.changes);
    try {
      const query = { district_id: districtId, ...GROUP, updated_settings };
      await post("/api/district/settings", null, { query });
    } catch {
      return false;
    }
    choices.take(edited, edited);
    return true;
  }
}
