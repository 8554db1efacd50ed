import { accountStore } from "../../core/account/account_store";
import { lazyComponent } from "../../core/utils/load_on_demand";

const taughtClasses = () => import("./teacher_settings/taught_classes");
const isLikely = accountStore.isAnyAdmin;

/** Steps of the settings of a teacher's account, which administrators of the school open. */

export const TaughtClasses = lazyComponent(
  async () => ({ default: (await taughtClasses()).TaughtClasses }),
  isLikely,
);
export const UntaughtClasses = lazyComponent(
  async () => ({ default: (await taughtClasses()).UntaughtClasses }),
  isLikely,
);
export const TeacherRemoved = lazyComponent(
  async () => ({ default: (await import("./teacher_settings/teacher_removed")).TeacherRemoved }),
  isLikely,
);
