import { orTell } from "../console/alerts/or_tell";
import { classDataManager } from "../console/data/class_data_manager";
import { router } from "../console/router/console_router";
import type { FoundBlog } from "../core/records/classes";
import type { ClassInfo } from "../core/records/class_info";
import { tell } from "../design/dialogs/ask";
import { dialog } from "../design/dialogs/open_dialog";
import styles from "./dialogs.module.css";

export { openHomeLearningStudentCodesModal, openJoinClassModal } from "./codes/dialogs";
export {
  openAddChildModal,
  openBulkFamilyInvitesModal,
  openManageFamilies,
  openNewFamilyModal,
  openPendingFamiliesModal,
} from "./families/dialogs";
export { openFamilyInviteScreen } from "./families/open_invite_screen";
export { openAddStudents, openAddStudentsModal, openManageStudentGroupsModal } from "./students/dialogs";

const classOnShow = () => router.current?.params.classId ?? "";

const openSettings = dialog(() => import("./settings/settings_dialog"), {
  name: "classSettings",
  fillsPhones: true,
  paperClassName: styles.settings,
});

/** The settings of a class, opened at a page; without a class those of the one on show. */
export const openManageClassModal = (startPage?: string, classId = classOnShow()) =>
  openSettings({ startPage, classId });

/** For a scanned code of a blog. Where no class is on show, the teacher says which one is to read it. */
export async function openConnectBlogModal(
  subdomain: string,
  requirePassword: boolean,
  blog: FoundBlog,
): Promise<void> {
  const classId = classOnShow() || (await openClassSelectorList().result);
  if (!classId) return;
  const info = await orTell(classDataManager.load(classId, { fresh: true }));
  if (!info) return;
  if (!info.blog_enabled) {
    void tell({
      title: "This class has no blog yet",
      message:
        'Students find connected blogs beside that of their class. Please turn on "Enable blog" in the class settings, and scan the code again.',
    });
    return;
  }
  openSettings({
    startPage: requirePassword ? "connect_to_blog_password" : "connect_to_blog_info",
    classId,
    scannedBlog: { subdomain, requirePassword, blog },
  });
}

const openNewClass = dialog(() => import("./new_class/new_class_dialog"), {
  name: "newClass",
  fillsPhones: true,
});

/** Whoever came for an activity goes on to the library with the new class. */
export const openNewClassModal = (leadsToLibrary?: boolean) => openNewClass({ leadsToLibrary });

const openNewBlog = dialog(() => import("./blogs/new_blog_dialog"), { name: "newBlog", fillsPhones: true });

/** Closes with the id of the class's new blog. */
export const openCreateBlogModal = (classId = classOnShow()) => openNewBlog({ classId });

const openBlogSelector = dialog(() => import("./blogs/blog_selector"), {
  name: "blogSelector",
  maxWidth: "xs",
});

/** The blogs that the class can read besides its own. Without any, teachers connect it to some. */
export const openConnectedBlogs = ({ class_id, connected_blog_count }: ClassInfo) =>
  connected_blog_count
    ? openBlogSelector({ classId: class_id })
    : openManageClassModal("connected_blogs", class_id);

/** Closes with the password. */
export const openBlogPassword = dialog(() => import("./blogs/password_dialog"), {
  name: "blogPassword",
  maxWidth: "xs",
  closesOnEscape: false,
});

export const openManageFolders = dialog(() => import("./folders/folders_dialog"), {
  name: "manageFolders",
  fillsPhones: true,
});

/** Closes with a folder, or with null for all of them. */
export const openFolderSelector = dialog(() => import("./folders/folder_selector"), {
  name: "folderSelector",
  maxWidth: "xs",
});

/** A teacher's own skills, or one of them. Closes with the skill that was made or changed. */
export const openManageSkillsModal = dialog(() => import("./skills/skills_dialog"), {
  name: "manageSkills",
  fillsPhones: true,
});

/** Closes with the id of one of the account's classes. */
export const openClassSelectorList = dialog(() => import("./class_selector"), {
  name: "classSelector",
  maxWidth: "xs",
});
