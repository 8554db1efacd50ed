/*
 * Gathers the journal's screens under the names by which they are imported elsewhere. The feeds
 * and family screens that are re-exported directly load together with this module, while the
 * others stand behind scriptOnDemand.
 */
import { scriptOnDemand } from "../core/utils/load_on_demand";

export { default as classFeed } from "./feeds/class_screen";
export { default as studentFeed } from "./feeds/student_feed_screen";
export { default as familyFeed } from "./feeds/family/family_feed_screen";
export { default as familyJournals } from "./feeds/family/family_journals_nav_screen";
export { default as familyJournalClasses } from "./feeds/family/family_journals_nav_classes_screen";
export { default as familyClassFeed } from "./feeds/family/student_class_feed_screen";

// Heavy or rare: each comes in a script of its own.
export const itemNotification = scriptOnDemand(() => import("./item_modal/item_notification_screen"));
/**
 * The path stays a literal within import(), since bundlers cut the separate script by it. A static
 * import of the same module from code that loads at the start would undo the split.
 */
export const sharedItem = scriptOnDemand(() => import("./shared_post/share_item_screen"));
export const blog = scriptOnDemand(() => import("./feeds/blog/blog_screen"));
export const skillsFeed = scriptOnDemand(() => import("./feeds/skills_feed_screen"));
export const orgStudentFeed = scriptOnDemand(() => import("./feeds/org_student_feed_screen"));
export const studentArchivedWork = scriptOnDemand(() => import("./feeds/student_archived_work_screen"));
