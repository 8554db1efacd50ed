import { dialog } from "../design/dialogs/open_dialog";

// The larger dialogs of activities, each in a script of its own.

/** Closes with what was assigned. The classes follow one another, each with dates of its own. */
export const openAssignActivity = dialog(() => import("./assigning/assign_activity_dialog"), {
  name: "assignActivity",
  fillsPhones: true,
  maxWidth: "sm",
});

/** The same for classes that one ticks in a list, with one start for all. */
export const openAssignToClasses = dialog(() => import("./assigning/assign_to_classes_dialog"), {
  name: "assignToClasses",
  fillsPhones: true,
  maxWidth: "sm",
});

/** Says what comes next once an activity is assigned. */
export const openAssigned = dialog(() => import("./assigning/assigned_dialog"), {
  name: "activityAssigned",
  maxWidth: "sm",
});

/** Closes with the moment until which activities are to be archived. */
export const openBulkArchive = dialog(() => import("./feed/bulk_archive"), {
  name: "bulkArchive",
  maxWidth: "xs",
});

/** Closes with the activity as it was saved. */
export const openEditActivity = dialog(() => import("./editing/edit_activity_dialog"), {
  name: "editActivity",
  fullScreen: true,
  closesOnEscape: false,
});

/** One answer after the other. */
export const openResponse = dialog(() => import("./responses/response_carousel"), {
  name: "activityResponse",
  fullScreen: true,
});

/** Closes with the copy of a lesson. */
export const openLessonCopyDialog = dialog(() => import("./library/lesson_copy_dialog"), {
  name: "lessonCopy",
  testId: "save-as-dialog",
  maxWidth: "xs",
});

/** Closes with what a teacher did there. */
export const openCollections = dialog(() => import("./collections/collection_picker"), {
  name: "collections",
  maxWidth: "xs",
});

export const openCollectionEditor = dialog(() => import("./collections/collection_editor_dialog"), {
  name: "editCollection",
  fillsPhones: true,
  maxWidth: "sm",
});

export const openProfileEditor = dialog(() => import("./collections/profile_editor"), {
  name: "editProfile",
  fillsPhones: true,
  maxWidth: "sm",
});

export const openLink = dialog(() => import("./sharing/link_dialog"), { name: "shareLink", maxWidth: "xs" });

/** Closes with the activity as it is then. */
export const openEditorialSettings = dialog(() => import("./editorial/editorial_settings_dialog"), {
  name: "editorialSettings",
  maxWidth: "sm",
});

/** The same for the libraries of everybody, or of the teacher's schools. */
export const openPublishing = dialog(() => import("./publishing/publishing_dialog"), {
  name: "publishActivity",
  fillsPhones: true,
  maxWidth: "sm",
});

/** Shares with other teachers: by libraries, mail and links. Closes with the activity as it is then. */
export const openActivityShareMenu = dialog(() => import("./sharing/share_dialog"), {
  name: "shareActivity",
  maxWidth: "sm",
});

/** Tells colleagues of an activity, or of Kivora. */
export const openShareWithTeachers = dialog(() => import("./sharing/share_with_teachers"), {
  name: "shareWithTeachers",
  fillsPhones: true,
  maxWidth: "sm",
});

/** The links of an activity, for the students of its class or for other teachers. */
export const openActivityLinks = dialog(() => import("./sharing/activity_links_dialog"), {
  name: "activityLinks",
  maxWidth: "sm",
});

/** Puts the activities of a collection in order, under headings. Closes with the collection. */
export const openCollectionOrder = dialog(() => import("./editorial/collection_order_dialog"), {
  name: "collectionOrder",
  maxWidth: "sm",
});

/** What helps teachers with a collection. Closes with the collection. */
export const openCollectionResources = dialog(() => import("./editorial/collection_resources_dialog"), {
  name: "collectionResources",
  maxWidth: "sm",
});
