import { observable, runInAction } from "mobx";
import { post } from "../../core/api/request";
import { clearWithUser } from "../../core/store/user_data";
import { whileConsoleRuns } from "../lifetime";

class SkillDataService {
  /** Ratings have changed, so what shows them must be loaded again. */
  @observable accessor shouldReload = true;

  constructor() {
    clearWithUser({ clearUserData: () => this.#clear() });
    whileConsoleRuns(() => this.#clear());
  }

  /** Rejects with an `ApiError`. */
  async updateAssessments<Reply>(
    { item_id, class_id }: { item_id: string; class_id: string },
    updates: object,
  ): Promise<Reply> {
    const update_dict = JSON.stringify(updates);
    const reply = await post<Reply>("/api/skills/update_item_assessments", {
      item_id,
      class_id,
      update_dict,
    });
    runInAction(() => (this.shouldReload = true));
    return reply;
  }

  #clear(): void {
    runInAction(() => (this.shouldReload = true));
  }
}

export const skillDataService = new SkillDataService();
