/*
 * Loads one account for support and offers repairs on it: changing or validating the email,
 * switching the account type, deleting the user. start asks for the record and the flags side by
 * side, and the list of repairs is worked out from both, so choices turn up as answers come in. A
 * repair checks its flag again, asks for confirmation or input, and posts through wait. Only after
 * the success message does it move on or refresh; a step that is declined or fails ends it early.
 */
import { observable, observableRef } from "mobx";
import { CONTRACTOR_ADMIN_PATHS } from "../../console/constants/routes";
import { navService } from "../../console/navigation/nav_service";
import { ScreenController } from "../../console/screen";
import { accountStore } from "../../core/account/account_store";
import { get, post } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { UserRecord } from "../../core/records/staff";
import { ask, choose, flash, tell } from "../../design/dialogs/ask";
import { askForText } from "../../design/dialogs/ask_for_text";
import { RepairWork, type Repair } from "../users/repairs";
import { leaveRefused, openSupportHome } from "./trail";

const FLASH_MS = 2000;

/** Each is allowed by a flag of its own. */
const DEEDS = {
  changeEmail: "support-change-email",
  deleteUser: "support-delete-user",
  markEmailValid: "support-mark-email-valid",
  switchAccount: "support-switch-account-type",
} as const;
type Deed = keyof typeof DEEDS;

/** Somebody's account as support sees it, with the few things that support may put right. */
export class SupportUser extends ScreenController {
  /**
   * May be an id or an email address, as both the home page's form and a changed email lead here.
   */
  readonly key = this.route.params.userId!;
  readonly work = new RepairWork();
  /**
   * Observable, so the repairs on offer grow as flags are read. Deeds are added but not taken out
   * again; #checkAllowed catches a flag withdrawn later.
   */
  readonly #allowed = observable.set<Deed>();
  @observableRef accessor user: UserRecord | undefined;

  /** The search that has led here. */
  readonly from = this.route.params.from;

  override start(): void {
    // Registered before the requests go out, so the work is ended however early the screen is
    // left.
    this.onLeave(this.work.end);
    void this.#load();
    for (const deed of Object.keys(DEEDS) as Deed[]) void this.#readFlag(deed);
  }

  async #load(): Promise<void> {
    try {
      const user = await get<UserRecord>("/api/support/get_user_data", { query: this.key });
      this.user = user;
    } catch (error) {
      leaveRefused(this.signal, `Unable to Load Person [${this.key}]`, error);
    }
  }

  /** One that can't be read is off. */
  async #readFlag(deed: Deed): Promise<void> {
    // The catch turns a failed read into false, and the strict comparison below keeps out a value
    // that is merely truthy.
    const isOn = await flagStore.ask(DEEDS[deed]).catch(() => false);
    if (isOn === true) this.#allowed.add(deed);
  }

  /**
   * To be read only once user is loaded. The repairs keep to this, since their list is empty
   * before then.
   */
  get #info() {
    return this.user!.person_info;
  }

  /**
   * A deed that isn't allowed leaves false in the list, which the filter removes. The email menu
   * appears when either of its two deeds is allowed, and tells them apart itself.
   */
  get repairs(): Repair[] {
    if (!this.user) return [];
    const may = (deed: Deed) => this.#allowed.has(deed);
    const repairs: (Repair | false)[] = [
      (may("changeEmail") || may("markEmailValid")) && {
        title: "Email Utils",
        isMenu: true,
        run: this.#chooseEmailRepair,
      },
      may("switchAccount") && { title: "Kivora <=> Google", run: this.#switchAccount },
      may("deleteUser") && { title: "Delete User", isDanger: true, run: this.#deleteUser },
    ];
    return repairs.filter((repair) => repair !== false);
  }

  /** Who may no longer do it sees that at once. */
  #checkAllowed(deed: Deed): boolean {
    // Looks at the store's current value, not at the set filled since start, because a flag may
    // have been turned off after the button was drawn.
    if (flagStore.value(DEEDS[deed]) === true) return true;
    navService.refresh();
    return false;
  }

  #deleteUser: Repair["run"] = async (wait) => {
    if (!this.#checkAllowed("deleteUser")) return;
    const { _dy_person_id: person_id, _dy_email: email } = this.#info;
    // The passcode isn't compared here: it goes to the server with the person's id. Cancelling or
    // leaving it empty ends the repair before the request.
    const delete_confirm = await askForText({
      title: "Are you Sure?",
      message: [
        "Are you sure you want to permanently delete this user? This cannot be undone!",
        `This is user ${person_id} (${email ?? "With no email"}).`,
        "",
        "To continue, enter the passcode.",
      ].join("\n"),
      isPassword: true,
    });
    if (!delete_confirm) return;
    if (!(await wait(post("/api/support/delete_person", { person_id, delete_confirm })))) return;
    if (await flash("Person deleted!", FLASH_MS)) openSupportHome().replace();
  };

  #chooseEmailRepair: Repair["run"] = async (wait) => {
    const { _dy_district_admin_districts: districts = [], _dy_org_admin_orgs: schools = [] } = this.#info;
    // Missing lists count as empty. One district or one school is enough to make an administrator,
    // whose address may be changed only if accountStore.isAdmin() holds as well; for others the
    // flag alone decides.
    const isAdministrator = districts.length + schools.length > 0;
    const mayChange = this.#allowed.has("changeEmail") && (!isAdministrator || accountStore.isAdmin());
    const deed = await choose(
      { title: "Email Utils", message: "Select action", isStacked: true, onEscape: "cancel" },
      {
        change: mayChange ? { text: "Change Email", tone: "NEUTRAL" } : undefined,
        markValid: this.#allowed.has("markEmailValid")
          ? { text: "Mark Email Valid", tone: "NEUTRAL" }
          : undefined,
        cancel: { text: "Cancel", tone: "CANCEL" },
      },
    );
    // Both look at their own flag again, as it may have changed while the menu was open. Cancel
    // matches neither.
    if (deed === "change") await this.#changeEmail(wait);
    if (deed === "markValid") await this.#markEmailValid(wait);
  };

  #changeEmail: Repair["run"] = async (wait) => {
    if (!this.#checkAllowed("changeEmail")) return;
    const { _dy_person_id: person_id, _dy_account_type } = this.#info;
    const new_email = (
      await askForText({ title: "Change Email", message: "Enter the new email address" })
    )?.trim();
    if (!new_email) return;
    // For a Google account the new address needs a yes to the question, and google_ok goes out as
    // true. For other accounts no question is asked and it is false.
    const google_ok = _dy_account_type === "google";
    if (google_ok && !(await ask({ message: `Is ${new_email} a Google account?` }))) {
      await tell({
        title: "Not Allowed",
        message: "Since this is a Google account, the new address must also be a Google account.",
      });
      return;
    }
    const params = { person_id, new_email, google_ok };
    if (!(await wait(post("/api/support/change_email_address", params)))) return;
    if (!(await flash("Email address changed", FLASH_MS))) return;
    // With the search part, which holds the way back. The former address finds nobody now.
    navService.goToPath(`${CONTRACTOR_ADMIN_PATHS.user}/${encodeURIComponent(new_email)}`).replace();
  };

  #markEmailValid: Repair["run"] = async (wait) => {
    if (!this.#checkAllowed("markEmailValid")) return;
    const { _dy_person_id: person_id_or_email, _dy_email: email, _dy_email_undeliverable } = this.#info;
    // Without an address there is nothing to mark, and one that isn't flagged undeliverable needs
    // no repair. Both cases end with a message and send no request.
    if (!email) {
      await tell({ message: "This user has no email address." });
      return;
    }
    if (!_dy_email_undeliverable) {
      await tell({ title: "Done", message: `This user already has a valid email address (${email}).` });
      return;
    }
    const isSure = await ask({
      title: "Are you Sure?",
      message: `Are you sure you want to mark this email address (${email}) valid?`,
    });
    if (!isSure) return;
    if (!(await wait(post("/api/support/mark_email_address_valid", { person_id_or_email })))) return;
    if (await flash(`Email address ${email} is valid!.`, FLASH_MS)) navService.refresh();
  };

  #switchAccount: Repair["run"] = async (wait) => {
    if (!this.#checkAllowed("switchAccount")) return;
    const { _dy_person_id: person_id, _dy_account_type } = this.#info;
    // A google type switches away from Google; whatever else is stored is treated as the other
    // kind and switches to it. The target's lowercase form is what the server receives, so
    // "Google" is sent as "google".
    const [current, target] = _dy_account_type === "google" ? ["Google", "Kivora"] : ["Kivora", "Google"];
    const isSure = await ask({
      title: "Are you Sure?",
      message: `This is a ${current} account. Switch to ${target} account?`,
    });
    if (!isSure) return;
    const params = { person_id, new_account_type: target!.toLowerCase() };
    if (!(await wait(post("/api/support/switch_account_type", params)))) return;
    if (await flash(`Account type changed to: ${target}`, FLASH_MS)) navService.refresh();
  };
}
