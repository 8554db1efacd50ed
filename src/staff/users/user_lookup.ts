/*
 * Holds the state of the account lookup page: what the service found for the query, the repair
 * under way, and the removal of push tokens. Leaving the page ends `work`, so a late reply to a
 * repair comes back as undefined.
 */
import { runInAction } from "mobx";
import { confirmThat } from "../../console/alerts/browser_dialogs";
import { orTell } from "../../console/alerts/or_tell";
import type { Frame } from "../../console/frame/frame";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { SeveralUsers, UserRecord } from "../../core/records/staff";
import { Loaded } from "../../core/store/loaded";
import { RepairWork } from "./repairs";

/** Pages without the staff menu: one comes from elsewhere, and goes back there. */
export const lookUpFrame: Frame = { hasBackButton: true, hidesAccount: true, spokenTitle: "Lookup" };

export class UserLookup extends ScreenController {
  /**
   * The reply is one account or a list of several; `multiple_users_found` tells which.
   */
  readonly found = new Loaded(() =>
    post<UserRecord | SeveralUsers>("/api/admin/util/lookup_user", { user_q: this.route.params.userQuery }),
  );
  readonly work = new RepairWork();

  override start(): void {
    this.onLeave(this.work.end);
  }

  get mayRepair(): boolean {
    return accountStore.isAdmin();
  }

  removeToken = async (user: UserRecord, type: "ios" | "android", token: string): Promise<void> => {
    // Asked before anything is sent; a refusal changes nothing.
    if (!confirmThat(`Are you sure you want to remove ${token} ?`)) return;
    const person_id = user.person_info._dy_person_id;
    // Without a truthy reply the token stays in the list.
    if (!(await orTell(post("/api/admin/util/remove_push_token", { token, type, person_id })))) return;
    // "ios" gives `ios_tokens`, the name of the list in the record.
    const name = `${type}_tokens` as const;
    // The code after an `await` runs outside any MobX action, so the change needs its own.
    runInAction(() => {
      // Read afresh, since `found` may hold something else after the wait than the `user` passed
      // in.
      const { value } = this.found;
      if (value && !value.multiple_users_found) {
        this.found.value = { ...value, [name]: value[name].filter((each) => each !== token) };
      }
    });
  };
}
