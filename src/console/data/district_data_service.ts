import { get } from "../../core/api/request";
import type { DistrictInfo } from "../../core/records/school";
import { RecordCache, type Renewal } from "./record_cache";
import { showSiteError } from "./site_error";

/** The districts that screens have asked for. */
class DistrictDataService {
  readonly #districts = new RecordCache<Partial<DistrictInfo>>({ onFailure: showSiteError });

  /** What is known of it. */
  get(districtId: string): Partial<DistrictInfo> {
    return this.#districts.peek(districtId) ?? {};
  }

  /** For who shows it with `get`, and doesn't wait. */
  bring(districtId: string, renewal?: Renewal): void {
    const load = () => get<DistrictInfo>("/api/district/info", { district_id: districtId });
    this.#districts.bring(districtId, load, renewal);
  }

  /** After an edit, so that all screens follow. */
  updateDistrictInfo(districtId: string, changes: Partial<DistrictInfo>): void {
    this.#districts.change(districtId, changes);
  }
}

export const districtDataService = new DistrictDataService();
