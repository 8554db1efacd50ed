/*
 * Searches districts while a name is typed and keeps the one that is chosen. A choice lasts only
 * until the next letter, and answers that come too late are dropped, so typed, found and chosen
 * stay in step.
 */
import { observable, observableRef, runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { FoundDistrict } from "../../core/records/staff_creation";
import { LatestOnly } from "../../core/utils/latest_only";

/** The district to which a school belongs, found by its name. */
export class DistrictChoice {
  @observable accessor typed = "";
  @observableRef accessor chosen: FoundDistrict | undefined;
  @observableRef accessor found: readonly FoundDistrict[] | undefined;
  @observable accessor hasFailed = false;
  /** A school stays in its district. */
  @observable accessor isLocked = false;
  readonly #searches = new LatestOnly();

  /** Whatever was chosen before is no longer what stands there. */
  type = async (typed: string): Promise<void> => {
    const isLatest = this.#searches.start();
    runInAction(() => Object.assign(this, { typed, chosen: undefined, hasFailed: false }));
    // null means that the search failed, undefined that blank words asked for nothing, and an
    // empty array that nothing matched.
    const found = typed.trim()
      ? await get<FoundDistrict[]>("/api/district/search_districts", { search_term: typed }).catch(() => null)
      : undefined;
    if (!isLatest()) return;
    runInAction(() => {
      this.hasFailed = found === null;
      this.found = found ?? undefined;
    });
  };

  closeList = (): void => {
    this.found = undefined;
  };

  choose = (district?: FoundDistrict): void => {
    // A search that is still running would otherwise open the list again below the chosen name.
    this.#searches.cancel();
    runInAction(() =>
      Object.assign(this, {
        chosen: district,
        typed: district?.name ?? "",
        found: undefined,
        hasFailed: false,
      }),
    );
  };
}
