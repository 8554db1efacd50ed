import { reaction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { router } from "../router/console_router";
import { classDataManager } from "./class_data_manager";

/** While the console runs, each visit of a screen with the panel of a class brings the class that its address names. */
export function bringClassOnShow(): () => void {
  return reaction(
    () => (accountStore.isLoggedIn() && router.frame.hasClassPanel ? router.screen : null),
    (screen) => screen && classDataManager.bring(screen.route.params.classId!),
  );
}

/** While the console runs, flags are those of the class on show, else of the last one. */
export function followFlagsOfClass(): () => void {
  flagStore.ofClass = () => {
    const classId = router.current?.params.classId ?? accountStore.lastOwnClassId ?? "";
    return classDataManager.get(classId).feature_flag_class_overrides as FeatureFlags | undefined;
  };
  return () => (flagStore.ofClass = () => undefined);
}
