import { notReady, type Opened } from "../console/dialogs/not_ready";

/** The settings of a class, opened at a step; without a class those of the one on show. */
export const openManageClassModal: (startState?: string, classId?: string) => Opened = notReady;
export const openNewClassModal: () => Opened = notReady;
export const openJoinClassModal: () => Opened = notReady;
export const openAddChildModal: () => Opened = notReady;
export const openAddStudentsModal: (classId: string) => Opened = notReady;
/** Families that wait to be let into the class on show. */
export const openPendingFamiliesModal: () => Opened = notReady;
export const openConnectBlogModal: (subdomain: string, requirePassword: boolean, blog: object) => Opened =
  notReady;
/** Closes with the id of one of the account's classes. */
export const openClassSelectorList: () => Opened<string> = notReady;
