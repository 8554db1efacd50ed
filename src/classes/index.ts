// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export {
  openBulkFamilyInvitesModal,
  openClassSelectorList,
  openCreateBlogModal,
  openFolderSelector,
  openHomeLearningStudentCodesModal,
  openManageFamilies,
  openManageClassModal,
  openManageSkillsModal,
  openPendingFamiliesModal,
} from "./dialogs";
export { openMergeStudents } from "./students/dialogs";
export { FOLDER_OPTIONS, SIGN_IN_OPTIONS, textOf } from "./settings/options";
export { archiveOrRestoreClass } from "./settings/archive_class";
export { SIGNS_DEVICES_OUT } from "./settings/questions";
export { inviteFamilies } from "./families/open_invite_screen";
export { HomeLearningBanner } from "./codes/home_learning/home_learning_banner";
export { mayAddSkills } from "./skills/may_add_skills";
export { openStudentList } from "./nav_panel/student_list_dialog";
export { classFrame } from "./nav_panel/class_frame";
export { ClassNavPanel } from "./nav_panel/class_nav_panel";
export { ClassNavContentNotifications } from "./nav_panel/class_nav_content_notifications";
export { chooseActivityFolder } from "./nav_panel/activity_filters";
export { ClassNavContentActivities } from "./nav_panel/class_nav_content_activities";
export { ClassNavContentStudents } from "./nav_panel/class_nav_content_students";
export { FolderEditor, newFolder } from "./folders/folder_editor";
export { ArchivedClasses } from "./in_other_screens";

/* Of the dialogs about classes and students, for those of schools. */
export { ClassMembership } from "./class_membership/class_membership";
export { ClassPicker, CurrentClasses, OtherClasses } from "./class_membership/class_lists";
export { teacherRows, type TeacherRow } from "./coteachers/class_teachers";
export { TeacherItem } from "./coteachers/teacher_item";
export { TeacherSearch } from "./coteachers/teacher_search";
export { EDITOR_PAGES } from "./students/editor/editor_pages";
export { StudentEditor, type EditorPage } from "./students/editor/student_editor";
