import { notReady, type Opened } from "../console/dialogs/not_ready";
import { dialog } from "../design/dialogs/open_dialog";

export { openJoinClassModal } from "./codes/dialogs";
export { openAddStudentsModal } from "./students/dialogs";

/** The settings of a class, opened at a step; without a class those of the one on show. */
export const openManageClassModal: (startState?: string, classId?: string) => Opened = notReady;

const openNewClass = dialog(() => import("./new_class/new_class_dialog"), {
  name: "newClass",
  fullWidth: true,
});

/** Whoever came for an activity goes on to the library with the new class. */
export const openNewClassModal = (leadsToLibrary?: boolean) => openNewClass({ leadsToLibrary });

export const openAddChildModal: () => Opened = notReady;
/** Families that wait to be let into the class on show. */
export const openPendingFamiliesModal: () => Opened = notReady;
export const openConnectBlogModal: (subdomain: string, requirePassword: boolean, blog: object) => Opened =
  notReady;
/** Closes with the id of one of the account's classes. */
export const openClassSelectorList: () => Opened<string> = notReady;
