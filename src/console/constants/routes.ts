/** The screens on which the help chat's button may stay. */
export const CHATBOT_ROUTES: readonly string[] = [
  "/class/:classId/display/:feedType/:studentOrGroupId?",
  "/class/:classId/display/:feedType/folder/:folderId/:studentOrGroupId?",
  "/class/:classId/display/:feedType/timestamp/:timestamp/:studentOrGroupId?",
  "/class/:classId/:studentId?",
  "/activities/class/:classId",
  "/activities/class/:classId/display/:filter",
  "/class_notifications/:classId",
  "/inbox/class/:classId",
  "/class/:classId/skills/:filterVal?",
  "/class/:classId/progress-dashboard/:subpath*?",
  "/blog/:classId/:blogId/:studentId?",
  "/blog/:classId/:blogId?",
];

/** Where one signs out or in: no place to come back to. */
export function isSignInPath(path: string): boolean {
  return /^\/(logout|(student\/)?login)(\/|$)/.test(path);
}

/** The screens that search engines may list. */
export const INDEXABLE_ROUTES: readonly string[] = ["/login/:continueUrl?"];

/** All students of the teacher at a school, whose id follows. */
export const TAUGHT_STUDENTS = "/teacher/all_students/org/";

/** The pages of Kivora's support. */
export const CONTRACTOR_ADMIN_PATHS = {
  classSettings: "/admin/home/class_settings",
  home: "/admin/home",
  user: "/admin/home/user",
  userSearch: "/admin/home/user_name",
} as const;
