/*
 * Gives the blog dialog an opener that imports its code dynamically.
 */
import { dialog } from "../../design/dialogs/open_dialog";

export const openBlogInfo = dialog(() => import("./blog_info_dialog"), { name: "blogInfo", maxWidth: "sm" });
