/*
 * Opens the share menu, whose code comes through a dynamic import.
 */
import { dialog } from "../../design/dialogs/open_dialog";

export const openShareMenu = dialog(() => import("./share_menu"), { name: "sharePost" });
