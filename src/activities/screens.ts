/*
 * Gathers the activity screens under the names by which they are used. The feed is a direct
 * re-export and loads with this module, while the others sit behind dynamic imports inside
 * functions.
 */
import { scriptOnDemand } from "../core/utils/load_on_demand";

export { default as feed } from "./feed/activity_feed_screen";

export const library = scriptOnDemand(() => import("./library/library_screen"));
export const libraryRedirect = scriptOnDemand(() => import("./pages/library_redirect_screen"));
export const createActivity = scriptOnDemand(() => import("./pages/create_screen"));
export const editActivity = scriptOnDemand(() => import("./pages/edit_screen"));
export const shareLink = scriptOnDemand(() => import("./pages/share_link_screen"));
export const studentLink = scriptOnDemand(() => import("./pages/student_link_screen"));
