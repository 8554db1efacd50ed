import { observable } from "mobx";
import type { Activity } from "../core/records/activity";
import { RecordsOnShow } from "../core/store/records_on_show";
import { renew } from "../core/store/renew";
import { clearWithUser } from "../core/store/user_data";

/**
 * One record for each activity, whichever feed or dialog shows it, so that a pin in one shows in all. Editors work on a
 * copy, or unsaved words would stand in the feed.
 */
class ActivityStore {
  readonly #activities = new RecordsOnShow<Activity>();

  constructor() {
    // The next person may do other things with them.
    const clear = () => this.#activities.clear();
    clearWithUser({ clearUserData: clear, clearRoleData: clear });
  }

  /** Where a reply arrives: always the same object for the same id. */
  take(record: Activity): Activity {
    const held = this.find(record.prompt_id);
    if (held) {
      renew(held, record);
      return held;
    }
    // Its posts are plain data, drawn anew when they are replaced.
    return this.#activities.add(record.prompt_id, observable(record, {}, { deep: false }));
  }

  find(promptId?: string): Activity | undefined {
    return promptId === undefined ? undefined : this.#activities.find(promptId);
  }
}

export const activities = new ActivityStore();
