import { notReady, type Opened } from "../console/dialogs/not_ready";
import type { Activity, ActivityCollection, PublicProfile } from "../core/records/activity";
import { dialog } from "../design/dialogs/open_dialog";

// The larger dialogs of activities. Those still to come are `notReady`: the real ones take their place here, under the
// same name and with the same inputs, so that whoever opens them needs no change.

/** Closes with the copies that the classes got. */
export const openAssignActivity = dialog(() => import("./assigning/assign_activity_dialog"), {
  ...{ name: "assignActivity", fullWidth: true, maxWidth: "sm" },
});

/** Closes with the moment until which activities are to be archived. */
export const openBulkArchive = dialog(() => import("./feed/bulk_archive"), {
  ...{ name: "bulkArchive", fullWidth: true, maxWidth: "xs" },
});

/** Closes with the activity as it was saved. */
export const openEditActivity = dialog(() => import("./editing/edit_activity_dialog"), {
  ...{ name: "editActivity", fullScreen: true, closesOnEscape: false },
});

/** All that a class has answered to an activity. */
export const openActivityResponses = dialog(() => import("./responses/responses_dialog"), {
  ...{ name: "activityResponses", fullScreen: true },
});

/** One answer after the other. */
export const openResponse = dialog(() => import("./responses/response_carousel"), {
  ...{ name: "activityResponse", fullScreen: true },
});

/** One activity to read, on its card. */
export const openPromptViewModal = dialog(() => import("./pages/activity_dialog"), {
  ...{ name: "activity", fullWidth: true },
});

/** For visitors who tried an activity. Closes with {isNewAccount} once they are signed in. */
export const openTryItSignupModal = dialog(() => import("./pages/try_it_signup_dialog"), {
  ...{ name: "tryItSignup", fullWidth: true, fillsPhones: true },
});

/** Closes with the name for a copy of a lesson. */
export const openLessonCopyDialog = dialog(() => import("./library/lesson_copy_dialog"), {
  ...{ name: "lessonCopy", maxWidth: "xs", fullWidth: true },
});

/** What a teacher did in the collections, and those that hold the activity now. */
export interface CollectionPick {
  promptCollections: ActivityCollection[];
  addedCollection?: ActivityCollection;
  removedCollection?: ActivityCollection;
}

export const openCollectionPickerModal: (promptId: string) => Opened<CollectionPick> = notReady;
export const openEditCollectionModal: (collectionId: string) => Opened<ActivityCollection> = notReady;
export const openEditPublicProfileModal: (profileId: string) => Opened<PublicProfile> = notReady;
/** `kind` is "Collection" or "Author Profile". */
export const openShareLinkModal: (url: string, kind: string) => Opened = notReady;

/** Closes with the activity as it is then. */
export const openActivityEditorialSettingsModal: (activity: Activity) => Opened<Activity> = notReady;
export const openPromptKivoraSubmissionModal: (activity: Activity) => Opened<Activity> = notReady;

interface ShareMenuInputs {
  promptObj: Activity;
  modalState?: "class" | "teachers";
  shareType?: "activity" | "freeTeacherLesson" | "paidTeacherLesson";
}

/** The older way to assign, and the way to share with other teachers. */
export const openPromptShareMenu: (inputs: ShareMenuInputs) => Opened<Activity> = notReady;
