/*
 * Sets up the updater's dialog, whose content is a separate module behind a dynamic import.
 */
import { dialog } from "../../design/dialogs/open_dialog";
import styles from "./dialogs.module.css";

export const openUpdater = dialog(() => import("./updater_dialog"), {
  name: "bulkUpdater",
  fullWidth: false,
  testId: ":org-rostering-options-dialog",
  maxWidth: false,
  fillsPhones: true,
  paperClassName: styles.updater,
});
