import { accountStore } from "../../core/account/account_store";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { router } from "../router/console_router";
import { classDataManager } from "./class_data_manager";

/** While the console runs, flags are those of the class on show, else of the last one. */
export function followFlagsOfClass(): () => void {
  flagStore.ofClass = () => {
    const classId = router.current?.params.classId ?? accountStore.lastOwnClassId;
    const info = classId ? classDataManager.peek(classId) : undefined;
    return info?.feature_flag_class_overrides as FeatureFlags | undefined;
  };
  return () => (flagStore.ofClass = () => undefined);
}
