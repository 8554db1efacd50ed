import { reaction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { rememberClass } from "../../core/account/open_account";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { router } from "../router/console_router";
import { classDataManager } from "./class_data_manager";

/**
 * While the console runs, each visit of a screen with the panel of a class brings the class that its address names. That is
 * where people are from then on, also in the library.
 */
export function bringClassOnShow(): () => void {
  return reaction(
    () => (accountStore.isLoggedIn() && router.frame.hasClassPanel ? router.screen : null),
    (screen) => {
      if (!screen) return;
      const { classId = "" } = screen.route.params;
      if (accountStore.classes.some(({ class_id }) => class_id === classId)) rememberClass(classId);
      classDataManager.bring(classId);
    },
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
