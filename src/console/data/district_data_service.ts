import { runInAction } from "mobx";
import { get } from "../../core/api/request";
import type { DistrictInfo } from "../../core/records/school";
import { RecordCache, type Renewal } from "./record_cache";
import { showSiteError } from "./site_error";

/** The districts that screens have asked for. */
class DistrictDataService {
  readonly #districts = new RecordCache<Partial<DistrictInfo>>({ onFailure: showSiteError });

  /** At once, and empty until the reply comes: then it has its `district_id`. */
  get(districtId: string, renewal?: Renewal): Partial<DistrictInfo> {
    const load = () => get<DistrictInfo>("/api/district/info", { district_id: districtId });
    return this.#districts.get(districtId, load, renewal);
  }

  /** After an edit, so that all screens follow. */
  updateDistrictInfo(districtId: string, changes: Partial<DistrictInfo>): void {
    const district = this.#districts.ensure(districtId);
    runInAction(() => Object.assign(district, changes));
  }
}

export const districtDataService = new DistrictDataService();
