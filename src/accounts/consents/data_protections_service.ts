import { getDataProtectionsRequirementsObject } from "../../console/account/data_protection";
import { get } from "../../core/api/request";
import type { DataProtections } from "../../core/records/dashboard";

interface DataProtectionReply {
  data_protections: DataProtections;
}

/** The consents that the law of somebody's country asks for before they get an account. */
export const dataProtectionsService = {
  /** Rejects with an `ApiError`. */
  asyncGetDataProtections: (role?: string) => get<DataProtectionReply>("/api/app/data_protection", { role }),

  getDataProtectionsRequirementsObject,
};
