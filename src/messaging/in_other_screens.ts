import { lazyComponent } from "../core/utils/load_on_demand";

/** A step of the account's settings. */
export const OfficeHoursPanel = lazyComponent(() => import("./office_hours/office_hours_panel"));
