/*
 * Archives or restores a class, depending on `archived`: a question, then the request through
 * `send`, then `onDone` and word of success. A refusal or an empty reply ends it before `onDone`.
 * After archiving, the ways part: for teachers the class leaves the local data and they go to
 * their home, while others go to the school's class list.
 */
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { ClassInfo } from "../../core/records/class_info";
import { ask, flash, tell } from "../../design/dialogs/ask";
import { refreshDashboard } from "../refresh_dashboard";

/**
 * Without `archived` the class counts as active; without `org_id` nobody is led to a class list.
 */
type EndingClass = Pick<ClassInfo, "class_id"> & Partial<Pick<ClassInfo, "archived" | "org_id">>;

/** Where a school's administrators find the class again. */
const CLASS_LIST = { page: "1", count: "25", sortField: "class.name", sortDirection: "asc" };

const CONCERNS_OTHERS =
  "Its other teachers lose it from their lists, too, the public can no longer read its blog, and devices that use its class code are signed out.";

/**
 * Takes a function rather than a promise, so the sender decides when the request begins.
 */
type Send = <Reply>(request: () => Promise<Reply>) => Promise<Reply | undefined>;

/**
 * Archives the class, or restores an archived one, after a question. `onDone` runs once the service has done it; `send`
 * can show that it is at work.
 */
export async function archiveOrRestoreClass(
  info: EndingClass,
  onDone: () => void,
  send: Send = (request) => request(),
): Promise<void> {
  const { class_id, archived, org_id } = info;
  if (archived) {
    if (!(await ask({ message: "Restore class?", ok: "Restore", tone: "NEUTRAL" }))) return;
    if (!(await send(() => orTell(post("/api/class/unarchive", { class_id }))))) return;
    onDone();
    await flash("Class Restored", 2500);
    return;
  }
  // Kivora's staff run a school's classes as its administrators do, whatever else they are.
  const isTeacher = accountStore.currentRole === "teacher" && !accountStore.isAdmin();
  const words = isTeacher
    ? "Archiving this class will remove it from your list of active classes. You can restore archived classes later from the Gear menu > Account Settings."
    : "Are you sure you want to archive this class? You can always restore an archived class later.";
  const isSure = await ask({
    title: "Archive Class?",
    message: `${words}\n\n${CONCERNS_OTHERS}`,
    ok: "Archive Class",
    tone: "NEUTRAL",
  });
  // Noted before the request, so that somebody who has moved on by the time the message is read
  // isn't pulled away from there.
  const isHere = watchPlace();
  if (!isSure || !(await send(() => orTell(post("/api/class/archive", { class_id }))))) return;
  if (!isTeacher) {
    onDone();
    const isRead = await tell({ message: "Class archived." });
    if (isRead && isHere() && org_id)
      navService.goToPath(`/org/${encodeURIComponent(org_id)}/classList`).setSearch(CLASS_LIST);
    return;
  }
  const isRead = await tell({ message: "Class archived." });
  onDone();
  // After `onDone`, which for the settings dialog still writes `archived` to this class's record.
  classDataManager.deleteClass(class_id);
  await refreshDashboard();
  if (isRead && isHere()) navService.goToAccountHome();
}
