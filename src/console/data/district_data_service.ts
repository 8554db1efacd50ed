import { runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { DistrictInfo } from "../../core/records/school";
import { RecordCache } from "./record_cache";
import { showSiteError } from "./site_error";

/** The districts that screens have asked for. */
class DistrictDataService {
  readonly #districts = new RecordCache<Partial<DistrictInfo>>({ onFailure: showSiteError });

  /** At once, and empty until the reply comes: then it has its `district_id`. `isRenewed` asks again for what is known. */
  districtInfo(districtId: string, isRenewed = false): Partial<DistrictInfo> {
    const load = () => get<DistrictInfo>("/api/district/info", { district_id: districtId });
    return this.#districts.fill(districtId, load, isRenewed);
  }

  /** After an edit, so that all screens follow. */
  updateDistrictInfo(districtId: string, changes: Partial<DistrictInfo>): void {
    const district = this.#districts.ensure(districtId);
    runInAction(() => Object.assign(district, changes));
  }

  clearCache(): void {
    this.#districts.clear();
  }
}

export const districtDataService = new DistrictDataService();
