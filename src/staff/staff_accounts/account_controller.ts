/*
 * Holds the state of one staff account's page: the account as loaded, the ticks made since, and
 * the progress of saving and of the verification mail. The view shows the ticks laid over the
 * loaded account, while the rules look at the loaded one alone. Saving fetches the account afresh,
 * lays the ticks over it and posts the whole.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { get, getOnce, post } from "../../core/api/request";
import type { StaffAccount } from "../../core/records/staff_accounts";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { recordText } from "../frame/texts";
import { accountRules } from "./account_rules";

const ACCOUNT = "/api/admin/admins_config/user";
const NOT_ALLOWED = "Non admin-managers cannot update users";

export class StaffAccountPage extends ScreenController {
  readonly loaded = new Loaded(() => this.#ask());
  /** What was ticked since. */
  @observableRef accessor changes: Partial<StaffAccount> = {};
  @observable accessor verification = "Send Verification";
  @observable accessor isSending = false;
  @observable accessor result = "";
  readonly saving = new OneAtATime();

  async #ask(): Promise<StaffAccount> {
    return (await get<{ user: StaffAccount }>(ACCOUNT, { email: this.route.params.email })).user;
  }

  /** By the account as it came: what is ticked here changes nothing about what may be. */
  @computed get rules() {
    return accountRules(this.loaded.value!, accountStore.isAdminManager());
  }

  /**
   * Like the rules, this needs a loaded account, so it may be read only after loading has
   * succeeded.
   */
  @computed get account(): StaffAccount {
    return { ...this.loaded.value!, ...this.changes };
  }

  /**
   * Makes a new object each time; #save compares identities to notice a tick made while it was
   * waiting.
   */
  change = (changes: Partial<StaffAccount>): void => {
    this.changes = { ...this.changes, ...changes };
  };

  sendVerification = async (): Promise<void> => {
    if (this.isSending) return;
    if (!accountStore.isAdminManager()) {
      this.verification = NOT_ALLOWED;
      return;
    }
    // Kept so that a failed request gives the button its former words back.
    const before = this.verification;
    runInAction(() => Object.assign(this, { verification: "Sending...", isSending: true }));
    const reply = await orTell(
      getOnce<object>("/api/admin/tests/email_tests", {
        email: this.account.email,
        verification_email_type: 1,
        test_type: "verification",
      }),
    );
    // An empty reply adds nothing: {} leaves plain "Verification Sent".
    const said = reply && Object.keys(reply).length > 0 ? ` ${recordText(reply)}` : "";
    runInAction(() => {
      this.verification = reply ? `Verification Sent${said}` : before;
      // One is enough; after a failure they may try again.
      this.isSending = Boolean(reply);
    });
  };

  save = (): Promise<void> =>
    this.saving.run(async () => {
      const mayChange = accountStore.isAdminManager();
      this.result = mayChange ? "Saving..." : NOT_ALLOWED;
      if (!mayChange) return;
      const reply = await orTell(this.#save());
      // Without a reply the message is emptied, and the ticks are still there for another try.
      this.result = reply ? recordText(reply.debug_messages) : "";
    });

  /** The whole account travels, so what a colleague has granted since this page was opened has to be in it. */
  async #save(): Promise<{ debug_messages: unknown }> {
    const { changes } = this;
    const user = { ...(await this.#ask()), ...changes };
    const reply = await post<{ debug_messages: unknown }>(ACCOUNT, { user });
    runInAction(() => {
      this.loaded.value = user;
      // From now on a colleague may take it back.
      if (this.changes === changes) this.changes = {};
    });
    return reply;
  }
}
