/**
 * What teachers set for their class, one request for each change, and what each setting can be: the first choice, or the value
 * of a switch, is that of new classes.
 */
export const CLASS_SETTINGS = {
  grade_level: ["other", "Pre-K", "K", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"],
  student_sign_in_mode_v2: ["class_code", "class_code_single_student", "google"],
  parent_access: true,
  families_can_msg_enum: ["CLASS_TEACHERS", "NONE"],
  approved_items_visible_to_class: true,
  auto_approval: false,
  likes_enabled: true,
  comments_enabled: true,
  comments_require_approval: false,
  student_likes_enabled: true,
  student_comments_enabled: true,
  student_comments_require_approval: true,
  student_editing_enabled: false,
  student_editing_people_enabled: false,
  parent_item_sharing_enabled: false,
  save_to_camera_roll_enabled: true,
  summary_skill_enabled: false,
  sample_student_enabled: false,
  migration_to_gc_requested: false,
  blog_enabled: false,
  can_student_blog: false,
  folder_selection_mode: ["never", "teacher", "teacher_student"],
  video_settings: ["medium", "hq", "hd"],
  // The number of stars.
  skills_rating_scale: [4, 3, 5, 6],
  skills_color_scheme_id: ["traffic", "ocean", "plain"],
};

type Settings = typeof CLASS_SETTINGS;
export type ClassSettings = {
  [Key in keyof Settings]: Settings[Key] extends (infer Choice)[] ? Choice : boolean;
};
