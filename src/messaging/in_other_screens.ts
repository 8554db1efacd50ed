import { lazyComponent } from "../core/utils/load_on_demand";

/** In the header of the console. */
export const MessagingButton = lazyComponent(() => import("./entry/messaging_button"));

/** A step of the account's settings. */
export const OfficeHoursPanel = lazyComponent(() => import("./office_hours/office_hours_panel"));
