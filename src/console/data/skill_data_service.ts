import { observable } from "mobx";
import { clearWithUser } from "../../core/store/user_data";
import { whileConsoleRuns } from "../lifetime";

class SkillDataService {
  /** Ratings have changed, so what shows them must be loaded again. */
  @observable accessor shouldReload = true;

  constructor() {
    clearWithUser({ clearUserData: () => this.#clear() });
    whileConsoleRuns(() => this.#clear());
  }

  #clear(): void {
    this.shouldReload = true;
  }
}

export const skillDataService = new SkillDataService();
