import { dialog } from "../../../design/dialogs/open_dialog";

/** Answers true where the school's data is to move. */
export const openMigration = dialog(() => import("./migration_dialog"), {
  name: "migrateDataRegion",
  maxWidth: "sm",
});
