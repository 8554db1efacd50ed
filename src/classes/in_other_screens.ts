import { lazyComponent } from "../core/utils/load_on_demand";

/** A step of the account's settings. */
export const ArchivedClasses = lazyComponent(() => import("./archived/archived_classes"));
