import { getDataProtectionsRequirementsObject } from "../../console/account/data_protection";
import { getReply } from "../../console/data/ask_service";
import type { DataProtections } from "../../core/records/dashboard";

export interface DataProtectionReply {
  data_protections: DataProtections;
}

/** The consents that the law of somebody's country asks for before they get an account. */
export const dataProtectionsService = {
  /** Rejects with the `ErrorDict`. */
  asyncGetDataProtections: (role?: string) =>
    getReply<DataProtectionReply>("/api/app/data_protection", { role }),

  getDataProtectionsRequirementsObject,
};
