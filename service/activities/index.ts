/*
 * Binds the web addresses of activities to the functions that answer them, and hands the result
 * over as one Subsystem object. Besides the routes, that object carries the place of the database
 * schema, the maker of demo data and the function that starts the clock. In addRoutes each route
 * names a path, then the right a caller needs, then the handler, so who may come in at all is
 * decided here. Finer questions, such as whose activity it is, are left to the handlers.
 */
import { anyone, person, signedIn } from "../rights";
import type { Subsystem } from "../subsystem";
import { startClock } from "./clock";
import {
  collectActivity,
  createCollection,
  deleteCollection,
  editCollection,
  loadCollection,
  ownCollections,
  removeFromCollection,
  reorderCollection,
} from "./collections";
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
import { countDeclined } from "./invite_pause";
import {
  bookmark,
  createUserCopy,
  libraryInfo,
  librarySharedActivity,
  loadActivity,
  publicActivity,
  removeBookmark,
} from "./library";
import { addLibraryPages, publicPagePath } from "./library_pages";
import { printActivity } from "./printing";
import { editProfile, loadProfile } from "./profiles";
import {
  changeEditorialSettings,
  editorialSettings,
  publishToSchools,
  submitToCommunity,
  withdrawFromCommunity,
  withdrawFromSchools,
} from "./publishing";
import {
  addShared,
  addSharedAndList,
  colleagues,
  inviteTeachers,
  olderLibrary,
  presentationHeartbeat,
  scanStudentLink,
  shareLinks,
  studentLinkInfo,
} from "./sharing";
import { postTriedAnswer } from "./trying";

/** What teachers ask of students; its addresses call activities "prompts". */
export const activities: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: makeDemoActivities,
  startWork: startClock,

  addRoutes(api) {
    addLibraryPages(api);
    // The function itself is handed over, not called. Pushing it keeps whatever other scanners the
    // list already holds.
    api.scanners.push(scanStudentLink);

    // In a class
    api.get("/api/prompt/feed", signedIn, classActivities);
    api.get("/api/prompt/calendar/count", signedIn, activityCounts);
    api.get("/api/prompt/calendar/prompts", signedIn, activitiesOfDay);
    api.get("/api/prompt/responses", signedIn, activityResponses);
    api.post("/api/prompt/create_class_copies", person, assignToClasses);
    api.post("/api/prompt/archive", person, archiveActivity);
    api.post("/api/prompt/unarchive", person, unarchiveActivity);
    api.post("/api/prompt/bulk_archive", person, archiveUntil);
    api.post("/api/prompt/pin", person, pinActivity);
    api.post("/api/prompt/unpin", person, unpinActivity);
    api.post("/api/prompt/update_tags", person, updateFolders);

    // One activity
    api.get("/api/prompt", signedIn, loadActivity);
    // This address and get_canonical_path are the two routes in this list that need no session, so
    // their handlers can't count on a person being there.
    api.get("/api/prompt/public/get", anyone, publicActivity);
    api.post("/api/item/add_zip_try_prompt", person, postTriedAnswer);
    api.post("/api/prompt/add", person, addActivity);
    api.post("/api/prompt/edit", person, editActivity);
    api.post("/api/prompt/duplicate", person, duplicateActivity);
    api.post("/api/prompt/delete", person, deleteActivity);

    // Libraries
    api.get("/api/prompt/library_v2/info", person, libraryInfo);
    api.get("/api/prompt/share/get", signedIn, librarySharedActivity);
    api.post("/api/prompt/library_v2/bookmark_prompt", person, bookmark);
    api.post("/api/prompt/library_v2/unbookmark_prompt", person, removeBookmark);
    api.post("/api/prompt/create_user_copy", person, createUserCopy);
    api.get("/api/prompt/library", person, olderLibrary);
    api.post("/api/prompt/to_pdf", signedIn, printActivity);
    api.post("/api/prompt/presentation/heartbeat", person, presentationHeartbeat);

    api.get("/api/prompt/library_v2/get_canonical_path", anyone, publicPagePath);

    // Sharing
    api.get("/api/prompt/share/links", person, shareLinks);
    // Both addresses save a shared activity, but through different handlers, so one can't stand in
    // for the other. The tests read duplicated_prompt from the reply of add_v2.
    api.post("/api/prompt/share/add", person, addSharedAndList);
    api.post("/api/prompt/share/add_v2", person, addShared);
    // Students follow these links from the session of a class, as the tests do with asClass. The
    // right therefore has to admit more than the personal session that its neighbours ask for.
    api.get("/api/prompt/student_link/info", signedIn, studentLinkInfo);
    api.post("/api/prompt/add_to_school_library", person, publishToSchools);
    api.post("/api/prompt/remove_from_school_library", person, withdrawFromSchools);
    api.post("/api/prompt/library_v2/submission/submit_prompt", person, submitToCommunity);
    api.post("/api/prompt/library_v2/submission/remove_prompt", person, withdrawFromCommunity);
    api.get("/api/invite/teacher/activity/get_send_list", person, colleagues);
    api.post("/api/invite/teacher/create", person, inviteTeachers);
    // A GET that writes. With cta "kva1" it adds one to the person's count: from 2 it goes to 3,
    // which reaches PATIENCE and switches the offer off for 30 days. With another cta, or none,
    // nothing is counted.
    api.get("/api/invite/teacher/activity/log_close", person, countDeclined);
    // The page says what somebody did with the list. Nothing here counts it.
    api.get("/api/invite/teacher/log_interaction", person, () => {});

    // Collections, and what Kivora's editors say
    api.get("/api/prompt/collection/user_collections", person, ownCollections);
    api.get("/api/prompt/collection", person, loadCollection);
    api.post("/api/prompt/collection/new", person, createCollection);
    api.post("/api/prompt/collection/add_prompt", person, collectActivity);
    api.post("/api/prompt/collection/remove_prompt", person, removeFromCollection);
    api.post("/api/prompt/collection/edit", person, editCollection);
    api.post("/api/prompt/collection/reorder", person, reorderCollection);
    api.post("/api/prompt/collection/delete", person, deleteCollection);
    api.get("/api/prompt/editorial/settings", person, editorialSettings);
    // The right asks only for a person, which a coteacher is, too. The 403 that a coteacher gets
    // in the tests comes from the handler, so its own check must stay.
    api.post("/api/prompt/editorial/settings", person, changeEditorialSettings);

    // Authors
    api.get("/api/profile", signedIn, loadProfile);
    api.post("/api/profile/edit", person, editProfile);
  },
};
