/*
 * Builds the table that leads each address of the console to a screen or a redirect. Guards and
 * screen loaders shared by several routes are made first, since the table uses them while the
 * module loads; the helper functions may stand below it because declarations are hoisted. Each
 * call of `on` gives a small table, and `Object.assign` merges these in the order written, which
 * becomes the order of the keys. A pattern written twice would keep its first place but take the
 * later route.
 */
import loginScreen from "../accounts/sign_in/login_screen";
import logoutScreen from "../accounts/sign_out/logout_screen";
import redirectScreen from "../console/navigation/redirect_screen";
import { library, ofClass, open, signedIn, signedInAs, withFlag } from "../console/route_guards";
import type { ConsoleRoute, RouteTable } from "../console/router/console_route";
import type { RouteParams } from "../console/router/search";
import type { SearchParams } from "../console/router/search";
import { accountStore } from "../core/account/account_store";
import { isLtiSession } from "../core/account/lti_launch";
import { alone, screensOf } from "../console/screen_lists";
import { firstOfActivities } from "../activities/feed/feed_question";
import { CreativeToolsWindow } from "../creative_tools";
import { firstOfEditor, firstOfFamily, firstOfJournal, firstOfStudent } from "../journal/feeds/questions";
import { withTextsOfSchools } from "./with_texts_of_schools";

/**
 * Names three roles and leaves out `admin`. Routes meant for that role too, such as
 * `/org/:orgId/:view?`, spell out their roles instead of taking this guard. A role added here
 * reaches every route with `instructors` and, through the next line, those with `classTeachers`.
 */
const instructors = signedInAs("teacher", "org_admin", "district_admin");
/**
 * Wraps the guard above rather than naming its roles again, so the two can't drift apart. Each
 * route in the table that uses `ofClass`, through a constant or directly, has `:classId` in its
 * pattern.
 */
const classTeachers = ofClass(instructors);
/**
 * The roles are written out a second time, so one added to `instructors` doesn't arrive here by
 * itself. The blog and the week of activities use this guard; `classTeachers` in its place would
 * no longer name students.
 */
const classAndTeachers = ofClass(signedInAs("teacher", "org_admin", "district_admin", "student"));
/**
 * `admin` is a role of its own beside `org_admin` and `district_admin`: this guard doesn't name
 * those two, and `instructors` doesn't name this one.
 */
const staffOnly = signedInAs("admin");
/**
 * The pages under `/admin/home` go by this flag, while the other `/admin` pages go by `staffOnly`.
 * Moving a page from one group to the other changes what decides who may open it, not only its
 * address.
 */
const support = withFlag("view-support-dashboard");
/**
 * `screensOf` gives a function that takes the name of a screen, as in `activities("feed")`, and
 * returns what a route has as its `screen`. The arrow function matters: a bare `import()` would
 * request the module as soon as this line runs, whereas now `screensOf` decides when to ask.
 */
const activities = screensOf(() => import("../activities/screens"));
/**
 * Signing in is mostly kept out of this list. The login and logout screens are imported at the
 * top, and `/student/login`, `/auth/classlink` and `/auth/clever` use `alone`, so their screens
 * come from modules of their own and not from this one.
 */
const accounts = screensOf(() => import("../accounts/screens"));
/**
 * An address doesn't tell which list its screen comes from: this one serves
 * `/teacher/all_students/org/:orgId` and `/home-learning/:classId?`, while
 * `/class/:classId/:studentId?` opens a screen of `journal`.
 */
const classes = screensOf(() => import("../classes/screens"));
/**
 * Serves the `/lti` and `/lti_app` addresses. `isLtiSession` goes to `screensOf` and not into the
 * routes, so each of them still names its own guard: `/lti/login` is open, the library and the
 * teacher setup take `instructors`, and the others take `signedIn`.
 */
const lms = screensOf(() => import("../lms/screens"), isLtiSession);
/**
 * Feeds, the blog and single posts come from here. The screens for creating, editing and
 * duplicating a post don't: they go through `aroundEditor`, because they need the editor as well.
 */
const journal = screensOf(() => import("../journal/screens"));
/**
 * Serves the dashboard and also the week under `/class/:classId/activities/`, which one might look
 * for in `activities`. Both leave their inner pages to `:subpath*?`, which they name in
 * `ownParams`; their bare addresses are redirected by the entries just before them.
 */
const progress = screensOf(() => import("../progress/screens"));
/**
 * The import is already under way when `withTextsOfSchools` gets its promise, and what that
 * function returns is what `screensOf` takes for the list. `isAnyAdmin` beside the loader doesn't
 * stand in for a guard: each route still names its own, and `/your_school` takes its screen from
 * this list for teachers.
 */
const schools = screensOf(() => withTextsOfSchools(import("../schools/screens")), accountStore.isAnyAdmin);
/**
 * Built like `schools`, but with `isAdmin` and no extra texts. `/org/generate_infographic` asks
 * only for `signedIn` and so loads a module of its own; taking its screen from here would make
 * everybody who opens it fetch the staff pages.
 */
const staff = screensOf(() => import("../staff/screens"), accountStore.isAdmin);
/**
 * Only `handOff` and `notificationCenter` are taken from this list. `handOff` serves announcements
 * and inboxes alike, and their patterns carry different parameters: `/inbox/family` has none at
 * all, so the screen can't count on a class or a conversation being there.
 */
const messaging = screensOf(() => import("../messaging/console_screens"));
/**
 * `aroundEditor` runs now, but the editor isn't fetched yet; that waits until the function it
 * returns is called. The `/item/new` addresses, `/post/new` and `/try/prompt/:promptId` share this
 * one loader while their guards differ.
 */
const createItem = aroundEditor(() => import("../journal/making/pages/create_item_screen"));
/**
 * Of the three screens around the editor, this is the one whose route also has `asks`. Its two
 * patterns, with and without `/class/:classId`, stand in one call of `on` and share one route, so
 * the class may be missing.
 */
const editItem = aroundEditor(() => import("../journal/making/pages/edit_item_screen"));
/**
 * Here the class is part of both patterns, unlike in editing, and only the prompt may be missing:
 * `/item/5/duplicate/class/7/user/3` opens the screen without one, and `/prompt/9` at the end adds
 * 9 as `promptId`.
 */
const duplicateItem = aroundEditor(() => import("../journal/making/pages/duplicate_item_screen"));

/**
 * Every address of the console, tried from top to bottom: special ones stand before the general ones that would
 * match them too.
 *
 * Screens one meets while signing in are imported here: `screen: loginScreen`. Those around the editor come alone. All
 * others stand in the list of their feature: `screen: journal("classFeed")`.
 */
export const routeTable: RouteTable = Object.assign(
  {},

  /* Start */
  on("/", { screen: redirectScreen }),
  on("/org/download_app", { screen: accounts("downloadApp"), guard: open }),
  on("/empty_user", {
    screen: alone(() => import("../console/navigation/empty_user_screen")),
    guard: signedIn,
  }),
  on("/thirdpartymobilesignin", { screen: accounts("appSignIn") }),

  /* Sign-in and accounts */
  on("/switch_account/:continueUrl?", { screen: accounts("switchAccount") }),
  on("/classlink_download_kivora", {
    screen: accounts("classlinkDownload"),
    guard: open,
  }),
  on("/auth/classlink_redirect", {
    screen: accounts("classlinkRedirect"),
    guard: open,
  }),
  on("/auth/classlink", {
    screen: alone(() => import("../accounts/school_portals/classlink_auth_screen")),
    guard: open,
  }),
  on("/auth/clever", {
    screen: alone(() => import("../accounts/school_portals/clever_auth_screen")),
    guard: open,
  }),
  on("/login/:continueUrl?", { screen: loginScreen, guard: open }),
  on("/student/login/:continueUrl?", {
    screen: alone(() => import("../accounts/student_sign_in/student_login_screen")),
    guard: open,
  }),
  // Leaving is always possible, also for an account that may open nothing else.
  on("/logout/:continueUrl?", { screen: logoutScreen }),
  on(["/reset_password", "/change_password/:passwordToken"], {
    screen: accounts("resetPassword"),
    guard: open,
  }),
  on("/delete_account/:deleteToken", { screen: accounts("deleteAccount"), guard: open }),
  on("/unsubscribe/:unsubscribeToken", { screen: accounts("unsubscribe"), guard: open }),
  on("/org/activate_account/:passwordToken/:accountType?", {
    screen: accounts("activateAccount"),
    guard: open,
  }),
  on(["/account_settings", "/account_settings/:openModal?"], {
    screen: accounts("settingsRedirect"),
    guard: signedIn,
  }),
  on("/link_account_code", {
    screen: accounts("linkTelevision"),
    guard: signedInAs("parent", "teacher", "org_admin", "district_admin"),
  }),
  on("/verify_email", { screen: accounts("verifyEmail"), guard: open }),
  on("/try_kivora/:inviteId?/:externalId?/:promptId?/:shareToken?", {
    screen: accounts("invitedTeacher"),
    guard: open,
  }),
  on("/ambassadors/apply", { screen: accounts("ambassadorApplication"), guard: open }),
  on("/ambassadors/apply/application/:applicationView", {
    screen: accounts("ambassadorApplication"),
    guard: signedIn,
  }),
  on("/ambassadors/training", { screen: accounts("ambassadorTraining"), guard: signedIn }),

  /* Activities */
  on("/class/:classId/activities/", { redirectTo: ({ classId }) => `/class/${classId}/activities/calendar` }),
  on("/class/:classId/activities/:subpath*?", {
    screen: progress("activitiesWeek"),
    guard: classAndTeachers,
    ownParams: ["subpath"],
  }),
  on(
    [
      "/activities/class/:classId",
      "/activities/class/:classId/display/:filter",
      "/activities/class/:classId/folder/:folderId",
      "/activities/class/:classId/display/:filter/folder/:folderId",
    ],
    {
      screen: activities("feed"),
      asks: firstOfActivities,
      guard: ofClass(signedIn),
      reloadOnSearch: false,
    },
  ),
  on(
    [
      "/activities/class/:classId/display/:filter/timestamp/:timestamp",
      "/activities/class/:classId/display/:filter/timestamp/:timestamp/folder/:folderId",
    ],
    { screen: activities("feed"), guard: ofClass(signedIn) },
  ),
  on("/activities", { redirectTo: () => "/activities/library" }),
  on("/activities/library", { screen: activities("library"), guard: library, reloadOnSearch: false }),
  on(["/activities/redirect", "/activities/new", "/activities/new/class/:classId"], {
    screen: activities("libraryRedirect"),
    guard: signedIn,
  }),
  on("/activity/:promptId/share_token/:promptToken", { screen: activities("shareLink"), guard: signedIn }),
  on("/activity/student_link/:linkId", { screen: activities("studentLink"), guard: open }),
  on("/activities/:promptId/edit", { screen: activities("editActivity"), guard: instructors }),
  on("/activities/library/create/class", {
    screen: activities("createActivity"),
    guard: instructors,
  }),
  on("/activities/library/prompt/:promptId?", { redirectTo: activityInLibrary }),

  /* Progress dashboard */
  on("/class/:classId/skills/:filterVal?", {
    // Any `filterVal` is dropped: `/class/7/skills` and `/class/7/skills/abc` both lead to
    // `/class/7/progress-dashboard/skills`. This entry has to stay above
    // `/class/:classId/:studentId?`, which would read `skills` as the id of a student.
    redirectTo: ({ classId }) => `/class/${classId}/progress-dashboard/skills`,
  }),
  on("/class/:classId/progress-dashboard/", {
    // Gives the bare dashboard its first page: `/class/7/progress-dashboard/` leads to
    // `/class/7/progress-dashboard/activities`. That address has one segment too many for an exact
    // match with this entry and falls to the next one, with `activities` as its subpath, so the
    // redirect doesn't repeat.
    redirectTo: ({ classId }) => `/class/${classId}/progress-dashboard/activities`,
  }),
  on("/class/:classId/progress-dashboard/:subpath*?", {
    screen: progress("dashboard"),
    guard: classTeachers,
    ownParams: ["subpath"],
  }),

  /* Classes and families */
  on("/invite-families/:classId?", { redirectTo: ({ classId }) => `/invite_families/${classId ?? ""}` }),
  on("/invite_families/", {
    screen: classes("schoolFamilies"),
    guard: signedInAs("org_admin", "district_admin", "admin", "teacher"),
  }),
  on("/invite_families/:classId", {
    screen: classes("inviteFamilies"),
    guard: signedInAs("org_admin", "district_admin", "admin", "teacher"),
  }),
  on(["/family_invite/:inviteToken", "/family_invite/:inviteToken/:decline/:decline_all?"], {
    screen: classes("familyInvitation"),
    guard: open,
  }),
  on("/class/:classId/approve_parent/:parentId/:studentId/:approvalParam", {
    screen: classes("approveParent"),
    guard: signedInAs("teacher", "district_admin"),
  }),
  on("/class/:classId/accept_coteacher_invitation/:token", {
    screen: classes("acceptCoteacherInvitation"),
    guard: signedIn,
  }),
  on("/checkCoteacherToken/:classId/:token", { screen: classes("coteacherInvitationLink"), guard: open }),
  on("/class/:classId/printRozoruvivPoster", { screen: classes("classCodePoster"), guard: instructors }),
  on("/class/:classId/printParentInvite", { screen: classes("printInvites"), guard: instructors }),
  on("/teacher/all_students/org/:orgId", {
    screen: classes("taughtStudents"),
    guard: signedInAs("teacher"),
    reloadOnSearch: false,
  }),
  on(
    ["/class/:classId/add_parent/:classSignupToken", "/parent_signup/:classId/add_parent/:classSignupToken"],
    { screen: classes("familySignup"), guard: open },
  ),
  on(
    [
      "/blog/:classId/:blogId/folder/:folderId/:studentId?",
      "/blog/:classId/:blogId/:studentId?",
      "/blog/:classId/:blogId?",
    ],
    {
      screen: journal("blog"),
      guard: classAndTeachers,
      ownParams: ["studentId", "folderId"],
    },
  ),
  on("/family/feed", {
    screen: journal("familyFeed"),
    asks: firstOfFamily,
    guard: signedInAs("parent"),
  }),
  on("/parent/feed/:childId", {
    screen: journal("familyFeed"),
    guard: signedInAs("parent"),
  }),
  on("/family/journals", {
    screen: journal("familyJournals"),
    guard: signedInAs("parent"),
  }),
  on("/family/journals/:childId", {
    screen: journal("familyJournalClasses"),
    guard: signedInAs("parent"),
  }),
  on(["/family/journals/:childId/:classId", "/family/journals/:childId/:classId/folder/:folderId"], {
    screen: journal("familyClassFeed"),
    guard: signedInAs("parent"),
  }),
  on("/teacher_settings/:settingType/:classId?", { screen: classes("settingsLink"), guard: instructors }),
  on("/home-learning/:classId?", { screen: classes("homeLearning"), guard: instructors }),

  /* Messaging data and notifications */
  on("/org/:orgId/announcements/create", {
    screen: messaging("handOff"),
    guard: signedInAs("org_admin", "district_admin", "admin"),
  }),
  on("/announcement/new/class/:classId", { screen: messaging("handOff"), guard: instructors }),
  on("/class_notifications/:classId", {
    screen: messaging("notificationCenter"),
    guard: ofClass(signedInAs("parent", "teacher", "student"), true),
  }),
  on("/parent/notifications", {
    screen: messaging("notificationCenter"),
    guard: signedInAs("parent"),
  }),
  on(
    [
      "/inbox/class/:classId/conversation/:conversationId",
      "/inbox/class/:classId/conversation/:conversationId/item/:itemId",
      "/inbox/family/conversation/:conversationId",
      "/inbox/class/:classId",
    ],
    { screen: messaging("handOff"), guard: signedIn },
  ),
  on("/inbox/family", {
    screen: messaging("handOff"),
    guard: signedIn,
  }),

  /* Staff consoles */
  on("/org/generate_infographic", {
    // For everybody, while only staff load the other pages here.
    screen: alone(() => import("../staff/domains/infographic_screen"), accountStore.isAdmin),
    guard: signedIn,
  }),
  on("/admin/home", { screen: staff("supportHome"), guard: support }),
  on("/admin/home/user/:userId", { screen: staff("supportUser"), guard: support }),
  on("/admin/home/user_name/:userNameQuery", {
    screen: staff("supportNameSearch"),
    guard: support,
    reloadOnSearch: false,
  }),
  on("/admin/home/class_settings/:classId", { screen: staff("supportClass"), guard: support }),
  on("/admin/dashboard", { screen: staff("activeClasses"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/dashboard/stats", { screen: staff("summary"), guard: staffOnly }),
  on("/admin/dashboard/stats2/:date?", { screen: staff("statistics"), guard: staffOnly }),
  on("/admin/schools_dashboard", { screen: staff("schools"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/school_records_dashboard/:schoolRecordId?", {
    screen: staff("schoolRecords"),
    guard: staffOnly,
    ownParams: ["schoolRecordId"],
  }),
  on("/admin/districts_dashboard", { screen: staff("districts"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/blogs_dashboard", { screen: staff("blogs"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/survey_dashboard", { screen: staff("surveys"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/notifications_dashboard", { screen: staff("notifications"), guard: staffOnly }),
  on("/admin/email_tests_dashboard", { screen: staff("mailTests"), guard: staffOnly }),
  on("/admin/scheduled_tasks_dashboard", { screen: staff("scheduledTasks"), guard: staffOnly }),
  on("/admin/user_support_tools", { screen: staff("supportTools"), guard: staffOnly }),
  on("/admin/qa_tools", { screen: staff("testData"), guard: staffOnly }),
  on("/admin/admins_config", { screen: staff("staffAccounts"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/admins_config/:email", { screen: staff("staffAccount"), guard: staffOnly }),
  on("/admin/user/lookup/:userQuery", { screen: staff("userLookup"), guard: staffOnly }),
  on("/admin/user_name/lookup/:userNameQuery", {
    screen: staff("nameLookup"),
    guard: staffOnly,
    reloadOnSearch: false,
  }),
  on("/admin/variation_id/lookup/:variationIdQuery", { screen: staff("variationLookup"), guard: staffOnly }),
  on("/admin/domain/lookup/:domainQuery", { screen: staff("domainLookup"), guard: staffOnly }),
  on(["/admin/create_org", "/admin/update_org/:orgId"], {
    screen: staff("schoolCreation"),
    guard: staffOnly,
  }),
  on(["/admin/create_district", "/admin/update_district/:districtId"], {
    screen: staff("districtCreation"),
    guard: staffOnly,
  }),
  on("/admin/account_verification_stats", { screen: staff("verification"), guard: staffOnly }),
  on("/admin/dynamo_browser", { screen: staff("objectBrowser"), guard: staffOnly }),
  on("/admin/gc_dynamo_browser", { screen: staff("graphBrowser"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/prompt_library", { screen: staff("library"), guard: staffOnly, reloadOnSearch: false }),
  on("/admin/share_activity_modal/:promptId?/:viewerId?", {
    screen: staff("shareActivity"),
    guard: staffOnly,
  }),
  on("/admin/upload_file", { screen: staff("upload"), guard: staffOnly }),

  /* Learning platforms */
  on("/lti/login", { screen: lms("login"), guard: open }),
  on("/lti/activities/class/:classId/prompt/:promptId", { screen: lms("activity"), guard: signedIn }),
  on("/lti/activities/prompt/:promptId/responses", { screen: lms("responses"), guard: signedIn }),
  on("/lti_app/activities/library/launch_id/:ltiLaunchId", { screen: lms("library"), guard: instructors }),
  on("/lti_app/teacher_setup/launch_id/:ltiLaunchId", { screen: lms("teacherSetup"), guard: instructors }),
  on("/lti/item/:item_id", { screen: lms("post"), guard: signedIn }),

  /* School and district administration */
  on("/org/:orgId/unknown_students", {
    screen: schools("unknownStudents"),
    guard: signedInAs("org_admin", "district_admin", "admin"),
    reloadOnSearch: false,
  }),
  on("/org/:orgId/:view?", {
    screen: schools("dashboard"),
    guard: signedInAs("org_admin", "district_admin", "admin"),
    reloadOnSearch: false,
    ownParams: ["view"],
  }),
  on("/org/:orgId/accept_coadmin_invitation/:token", {
    screen: schools("acceptAdminInvitation"),
    guard: signedIn,
  }),
  on("/district/:districtId", { screen: schools("district"), guard: signedInAs("district_admin", "admin") }),
  on(["/district/:districtId/rosterSyncDashboard", "/district/:districtId/rosterSyncDashboard/syncErrors"], {
    screen: schools("rosterSync"),
    guard: signedInAs("district_admin", "admin"),
  }),
  on("/checkCoadminToken/:orgId/:token", { screen: schools("adminInvitationLink"), guard: open }),
  on("/your_school", { screen: schools("yourSchool"), guard: signedInAs("teacher") }),

  /* Journal */
  on(
    [
      "/org/:orgId/student/:studentId",
      "/org/:orgId/student/:studentId/display/:feedType/timestamp/:timestamp/class/:classId/folder/:folderId",
      "/org/:orgId/student/:studentId/display/:feedType/timestamp/:timestamp/class/:classId",
      "/org/:orgId/student/:studentId/display/:feedType/timestamp/:timestamp/folder/:folderId",
      "/org/:orgId/student/:studentId/display/:feedType/timestamp/:timestamp",
      "/org/:orgId/student/:studentId/display/:feedType/class/:classId/folder/:folderId",
      "/org/:orgId/student/:studentId/display/:feedType/folder/:folderId",
      "/org/:orgId/student/:studentId/display/:feedType/class/:classId",
      "/org/:orgId/student/:studentId/display/:feedType",
    ],
    {
      screen: journal("orgStudentFeed"),
      guard: signedInAs("org_admin", "district_admin", "admin", "teacher"),
    },
  ),
  on(
    [
      "/org/student/archived_work/:studentId",
      "/org/student/archived_work/:studentId/display/:feedType/timestamp/:timestamp/class/:classId/folder/:folderId",
      "/org/student/archived_work/:studentId/display/:feedType/timestamp/:timestamp/class/:classId",
      "/org/student/archived_work/:studentId/display/:feedType/timestamp/:timestamp/folder/:folderId",
      "/org/student/archived_work/:studentId/display/:feedType/timestamp/:timestamp",
      "/org/student/archived_work/:studentId/display/:feedType/class/:classId/folder/:folderId",
      "/org/student/archived_work/:studentId/display/:feedType/folder/:folderId",
      "/org/student/archived_work/:studentId/display/:feedType/class/:classId",
      "/org/student/archived_work/:studentId/display/:feedType",
    ],
    {
      screen: journal("studentArchivedWork"),
      guard: signedInAs("student"),
    },
  ),
  on(["/post/new", "/item/new/message"], { screen: createItem, guard: signedIn }),
  on("/item/new/class/:classId", {
    screen: createItem,
    guard: open,
  }),
  on("/item/new/class/:classId/prompt/:promptId/:studentId?", {
    screen: createItem,
    guard: open,
  }),
  on("/item/new/token/:drawingContentToken", {
    screen: createItem,
    guard: signedInAs("teacher", "org_admin", "student"),
  }),
  on("/try/prompt/:promptId", { screen: createItem, guard: open }),
  on(["/item/:itemId", "/item/:itemId/comment/:commentId"], {
    screen: journal("itemNotification"),
    guard: signedIn,
  }),
  on("/comments/:itemId", { screen: journal("itemNotification"), guard: open }),
  on(["/item/:itemId/edit/class/:classId/user/:userId", "/item/:itemId/edit/user/:userId"], {
    screen: editItem,
    asks: firstOfEditor,
    guard: open,
  }),
  on("/item/:itemId/duplicate/class/:classId/user/:userId", {
    screen: duplicateItem,
    guard: open,
  }),
  on("/item/:itemId/duplicate/class/:classId/user/:userId/prompt/:promptId", {
    screen: duplicateItem,
    guard: open,
  }),
  on(
    [
      "/class/:classId/skills_feed/:skillId/:studentId/:startTimestamp/:endTimestamp/folders/:folders",
      "/class/:classId/skills_feed/:skillId/:studentId?/:startTimestamp?/:endTimestamp?",
    ],
    { screen: journal("skillsFeed"), guard: classTeachers },
  ),
  on(
    [
      "/class/:classId/:studentId?",
      "/class/:classId/display/:feedType/timestamp/:timestamp/folder/:folderId/:studentOrGroupId?",
      "/class/:classId/display/:feedType/timestamp/:timestamp/:studentOrGroupId?",
      "/class/:classId/display/:feedType/folder/:folderId/:studentOrGroupId?",
      "/class/:classId/display/:feedType/:studentOrGroupId?",
    ],
    {
      screen: journal("classFeed"),
      asks: firstOfJournal,
      guard: classTeachers,
      ownParams: ["feedType", "timestamp", "folderId", "studentId", "studentOrGroupId"],
    },
  ),
  on(
    [
      "/student/feed/:classId/display/:feedType/timestamp/:timestamp/folder/:folderId/:studentId?",
      "/student/feed/:classId/display/:feedType/timestamp/:timestamp/:studentId?",
      "/student/feed/:classId/display/:feedType/folder/:folderId/:studentId?",
      "/student/feed/:classId/display/:feedType/:studentId?",
      "/student/feed/:classId/:studentId?",
    ],
    {
      screen: journal("studentFeed"),
      asks: firstOfStudent,
      guard: ofClass(signedInAs("student")),
      ownParams: ["feedType", "timestamp", "folderId", "studentId"],
    },
  ),
  on("/item/:item_id/share/:share_token?", {
    screen: journal("sharedItem"),
    guard: open,
  }),
);

/** The editor is much larger than the screen around it, so it is fetched together with that. */
function aroundEditor(load: Parameters<typeof alone>[0]): ReturnType<typeof alone> {
  // Made once, outside the returned function, so that repeated calls share whatever `alone` keeps.
  // Parameter and result take their types from `alone`, which lets the result stand wherever a
  // route has a `screen`. Only the first argument is passed on; a second one, such as the
  // infographic has, can't be given through this function.
  const fetchScreen = alone(load);
  // Each call starts two loads side by side and waits for neither before asking for the other. One
  // after the other, the screen would be held back for as long as the editor takes.
  return () => {
    // Who then draws it hears of a failure.
    CreativeToolsWindow.fetch().catch(() => {});
    // Only the screen's result goes back to the caller. It can arrive while the editor is still on
    // its way, and a rejected fetch of the editor doesn't make the screen fail with it.
    return fetchScreen();
  };
}

/**
 * Patterns given in one call point to the same route object, not to copies, so a change to it
 * would show under each of them. Addresses that need another guard or other `ownParams` need a
 * call of their own, as those under `/item/new` do.
 */
function on(patterns: string | string[], route: ConsoleRoute): RouteTable {
  // The wrapping makes both forms alike: `"/your_school"` becomes a list of one, and a list
  // becomes a nested one that `flat` opens again. The pairs keep the order of the list, so it
  // counts within a call too: `/blog/7/8` fits the last two blog patterns and goes to the upper
  // one. An empty list adds nothing to the table.
  return Object.fromEntries([patterns].flat().map((pattern) => [pattern, route]));
}

/**
 * Moves the prompt from the path into the query: `/activities/library/prompt/9?community` becomes
 * `/activities/library?promptId=9&community`. Only the prompt and one shelf survive. Any other
 * search parameter is dropped, so one that the library should receive has to be carried over here.
 */
function activityInLibrary({ promptId }: RouteParams, search: SearchParams): string {
  // The first name with a truthy value wins, so `community` goes before `my_library` when both are
  // there. `find` gives the name and not the value: `community=true` comes out as plain
  // `community`. With neither, `shelf` is undefined.
  const shelf = ["community", "my_library"].find((name) => search[name]);
  // Missing parts are falsy and `filter(Boolean)` drops them, so that `join` leaves no stray `&`:
  // prompt 9 alone gives `promptId=9`, a shelf alone gives `community`, and neither gives an empty
  // string.
  const parameters = [promptId && `promptId=${promptId}`, shelf].filter(Boolean).join("&");
  // The question mark comes only with something behind it. For `/activities/library/prompt/`,
  // `parameters` is empty, the inner expression gives back that empty string, and the result is
  // `/activities/library`.
  return `/activities/library${parameters && `?${parameters}`}`;
}
