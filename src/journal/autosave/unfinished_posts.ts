import { reaction } from "mobx";
import { isDashboardLoaded } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { onConsoleEnd } from "../../console/lifetime";
import { loggingService } from "../../core/logging/logging_service";
import { openUnfinishedWork } from "../../core/storage/unfinished_work";
import { loadOnDemand } from "../../core/utils/load_on_demand";
import type { AutosaveRecord } from "./autosave_record";
import { autosaveStore } from "./autosave_store";

/**
 * Offers people to go on with a post that was interrupted, as soon as their account is ready. It watches from the
 * console's start, so what follows an offer comes in a script of its own.
 */
class UnfinishedPosts {
  #check: Promise<boolean> = Promise.resolve(false);
  #recovered: AutosaveRecord | null = null;

  watchAccounts(): void {
    // Who then asks for something hears of a failure.
    openUnfinishedWork().catch(() => {});
    const offer = (isReady: boolean) => isReady && this.checkForAutosave();
    onConsoleEnd(reaction(() => isDashboardLoaded(), offer, { fireImmediately: true }));
  }

  checkForAutosave(): void {
    const check = this.#offer().catch((error: unknown) => {
      loggingService.warn("Unfinished work could not be looked for", { error });
      return false;
    });
    this.#check = check;
    // The answer concerns whoever has waited for it, and no post that is opened later.
    void check.then(() => {
      if (this.#check === check) this.#check = Promise.resolve(false);
    });
  }

  /** True when a dialog was answered, which leads to another screen. Waits while it is open. */
  checkIfRecoveryOffered(): Promise<boolean> {
    return this.#check;
  }

  /**
   * What somebody has chosen to go on with. Only the first who asks gets it, and only for the stored post that it changes:
   * that one may not have come, and another was opened instead.
   */
  getRecoveredData(itemId?: string): AutosaveRecord | null {
    const record = this.#recovered;
    this.#recovered = null;
    return record?.itemId === itemId ? record : null;
  }

  async #offer(): Promise<boolean> {
    const personId = accountStore.personId ?? "";
    const classId = accountStore.getUserClassId();
    const records = classId ? await autosaveStore.getAll(personId, classId) : [];
    if (!records.length) return false;
    const { offerRecovery } = await loadOnDemand(() => import("./offer_recovery"));
    return offerRecovery(records, (record) => (this.#recovered = record));
  }
}

export const unfinishedPosts = new UnfinishedPosts();
