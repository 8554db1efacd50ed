import { readFileSync } from "node:fs";
import { anyone, person, signedIn } from "../rights";
import type { Subsystem } from "../subsystems";
import { assignToClasses } from "./copies";
import { makeDemoActivities } from "./demo";
import {
  addActivity,
  archiveActivity,
  archiveUntil,
  deleteActivity,
  duplicateActivity,
  editActivity,
  pinActivity,
  unarchiveActivity,
  unpinActivity,
  updateFolders,
} from "./editing";
import { activitiesOfDay, activityCounts, activityResponses, classActivities } from "./feeds";
import {
  bookmark,
  createUserCopy,
  libraryInfo,
  librarySharedActivity,
  loadActivity,
  publicActivity,
  removeBookmark,
} from "./library";
import { editProfile, loadProfile } from "./profiles";

/** What teachers ask of students; its addresses call activities "prompts". */
export const activities: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
  makeDemoData: makeDemoActivities,

  addRoutes(api) {
    // In a class
    api.get("/api/prompt/feed", signedIn, classActivities);
    api.get("/api/prompt/calendar/count", signedIn, activityCounts);
    api.get("/api/prompt/calendar/prompts", signedIn, activitiesOfDay);
    api.get("/api/prompt/responses", signedIn, activityResponses);
    api.post("/api/prompt/create_class_copies", person, assignToClasses);
    api.repeatable("/api/prompt/archive", person, archiveActivity);
    api.repeatable("/api/prompt/unarchive", person, unarchiveActivity);
    api.repeatable("/api/prompt/bulk_archive", person, archiveUntil);
    api.repeatable("/api/prompt/pin", person, pinActivity);
    api.repeatable("/api/prompt/unpin", person, unpinActivity);
    api.repeatable("/api/prompt/update_tags", person, updateFolders);

    // One activity
    api.get("/api/prompt", signedIn, loadActivity);
    api.get("/api/prompt/public/get", anyone, publicActivity);
    api.post("/api/prompt/add", person, addActivity);
    api.repeatable("/api/prompt/edit", person, editActivity);
    api.post("/api/prompt/duplicate", person, duplicateActivity);
    api.post("/api/prompt/delete", person, deleteActivity);

    // Libraries
    api.get("/api/prompt/library_v2/info", person, libraryInfo);
    api.get("/api/prompt/share/get", signedIn, librarySharedActivity);
    api.repeatable("/api/prompt/library_v2/bookmark_prompt", person, bookmark);
    api.repeatable("/api/prompt/library_v2/unbookmark_prompt", person, removeBookmark);
    api.post("/api/prompt/create_user_copy", person, createUserCopy);
    api.get("/api/profile", signedIn, loadProfile);
    api.repeatable("/api/profile/edit", person, editProfile);
  },
};
