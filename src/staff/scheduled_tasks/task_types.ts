/*
 * Holds the starting parameters for each scheduled task that can be tried by hand. The keys are
 * both the names sent to the service and the choices on the page; the values become the text in
 * its editor, where they can be changed before a run. Nothing here starts a task.
 */
import { staffSettings } from "../staff_settings";

/**
 * Read once, when the module loads: the settings have to be complete by then.
 */
const { teacher, coteacher, administrator, parent, schoolClass, secondClass, school, district, mailbox } =
  staffSettings.tests;

/**
 * In seconds: 86,400. The weekly summary of a school takes seven of them, 604,800.
 */
const DAY = 24 * 3600;

/**
 * This object and the three below are shared by several entries, so an edit here changes the
 * parameters of all tasks that use it. Nobody may alter them at run time for the same reason. Note
 * the key `class_id`, which holds a list, beside `class_ids` further down: the keys reach the
 * service as they are written, so one can't replace the other.
 */
const OF_CLASSES = { class_id: [schoolClass, secondClass], send_interval_in_seconds: DAY };
const TO_TEACHERS = { teacher_ids: [teacher] };
/**
 * The weekly summary spreads this into an object of its own, so its interval doesn't show up in
 * the other school tasks.
 */
const TO_SCHOOLS = { org_ids: [school] };
const ABOUT_CLASSES = { class_ids: [schoolClass] };

/** What the service does by the clock, each with parameters to begin with. In the order of the list on the page. */
export const TASK_TYPES = {
  unapproved_items: OF_CLASSES,
  unapproved_parents: OF_CLASSES,
  student_activity_report: {
    district_or_org_id: district,
    email: mailbox,
    start_date: "",
    end_date: "",
    include_class_report: false,
  },
  class_weekly_summary: OF_CLASSES,
  personal_check_in: { person_ids: [teacher] },
  unread_parent_notifications: { parent_ids: [parent], send_interval_in_seconds: DAY },
  account_verification_emails: TO_TEACHERS,
  merge_org_dashboards: { from_org: school, to_org: school, dry_run: true },
  org_stats: {
    use_prefix: true,
    id_prefix: "0d8",
    test_mode: false,
    page_size: 2,
    limit_results: true,
    get_org_stats: true,
    get_class_stats: false,
  },
  org_weekly_summary: { ...TO_SCHOOLS, send_interval_in_seconds: 7 * DAY },
  "2_day_org_check_in": TO_SCHOOLS,
  org_import_classes_reminder: TO_SCHOOLS,
  org_advanced_webinar_promo: TO_SCHOOLS,
  org_advanced_skills_webinar_promo: TO_SCHOOLS,
  org_invite_parents_notification: TO_SCHOOLS,
  org_red_schools_checkin: TO_SCHOOLS,
  parent_tips_email: { parent_ids: [parent] },
  class_more_activity_ideas: ABOUT_CLASSES,
  class_coteacher_invite: ABOUT_CLASSES,
  class_app_on_student_devices: ABOUT_CLASSES,
  teacher_help_center: TO_TEACHERS,
  teacher_intro_to_students: { teacher_ids_and_grade_levels: [[teacher, "K"]] },
  teacher_tips: TO_TEACHERS,
  teacher_using_for_assessment: TO_TEACHERS,
  teacher_audience_and_feedback: TO_TEACHERS,
  teacher_invite_parents: ABOUT_CLASSES,
  teacher_lesson_ideas_0_classes: TO_TEACHERS,
  teacher_class_lessons: ABOUT_CLASSES,
  community_invite: TO_TEACHERS,
  teacher_how_kivora_works: TO_TEACHERS,
  teacher_new_this_week: { teacher_ids: [teacher, coteacher, administrator] },
  teacher_shared_device_tips: TO_TEACHERS,
  teacher_creative_tools: TO_TEACHERS,
  teacher_get_the_kivora_app: TO_TEACHERS,
  teacher_pd_in_your_pjs: TO_TEACHERS,
  teacher_printables: TO_TEACHERS,
  teacher_privacy: TO_TEACHERS,
  teacher_idea_center_pd: TO_TEACHERS,
  prompt_library_contributor_weekly_stats: {
    author_ids: [],
    random_sample_size: 3,
    receiver_email: mailbox,
    send_interval_in_seconds: DAY,
  },
  rockset_nightly_sync: {
    stat_date: "yyyy-mm-dd",
    dry_run: true,
    update_person_membership: true,
    start_query: null,
  },
  update_kivora_org_data_from_salesforce: {},
};

/**
 * Derived from the table: a new entry there extends this type and the list on the page without
 * another edit.
 */
export type TaskType = keyof typeof TASK_TYPES;
