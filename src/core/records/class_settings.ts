/**
 * What teachers set for their class, one request for each change, under the words that they and Kivora's support read. New
 * classes get the first of the choices, and their switches are on or off as it says here.
 */
export const CLASS_SETTINGS = {
  grade_level: {
    label: "Grade level",
    choices: ["other", "Pre-K", "K", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"],
  },
  student_sign_in_mode_v2: {
    label: "Student sign in mode",
    choices: ["class_code", "class_code_single_student", "google"],
  },
  parent_access: { label: "Enable family access", isOn: true },
  families_can_msg_enum: {
    label: "Families can start new conversations with teachers",
    choices: ["CLASS_TEACHERS", "NONE"],
  },
  approved_items_visible_to_class: { label: "Students can see each other's work", isOn: true },
  /** The words say the opposite. */
  auto_approval: { label: "New items require approval", isOn: false },
  likes_enabled: { label: "Enable family likes", isOn: true },
  comments_enabled: { label: "Enable family comments", isOn: true },
  comments_require_approval: { label: "New comments require approval", isOn: false },
  student_likes_enabled: { label: "Enable student likes", isOn: true },
  student_comments_enabled: { label: "Enable student comments", isOn: true },
  student_comments_require_approval: { label: "New comments require approval", isOn: true },
  student_editing_enabled: {
    label: "Enable item editing",
    hint: "Students will be able to edit posts they're tagged in. Students can always edit their Drafts, regardless of this setting.",
    isOn: false,
  },
  student_editing_people_enabled: {
    label: "Allow students to edit who is tagged in posts",
    hint: "Students will be able to edit who is tagged in posts they're tagged in, including adding or removing other students.",
    isOn: false,
  },
  parent_item_sharing_enabled: {
    label: "Enable family sharing",
    hint: "Families and students will be able to share links to their posts. These stop working while this is off.",
    isOn: false,
  },
  save_to_camera_roll_enabled: { label: "Save to camera roll", isOn: true },
  summary_skill_enabled: { label: "Enable Rating Skill", isOn: false },
  sample_student_enabled: { label: "Enable sample student", isOn: false },
  migration_to_gc_requested: { label: "Turn on Messaging GC", isOn: false },
  blog_enabled: { label: "Enable blog", isOn: false },
  can_student_blog: { label: "Students can post to blog", isOn: false },
  folder_selection_mode: {
    label: "Show add to folder step",
    choices: ["never", "teacher", "teacher_student"],
  },
  video_settings: { label: "Video Quality", choices: ["medium", "hq", "hd"] },
  /** The number of stars. */
  skills_rating_scale: { label: "Skills Rating Scale", choices: [4, 3, 5, 6] },
  skills_color_scheme_id: {
    label: "Activities and Skills Color Scheme",
    choices: ["traffic", "ocean", "plain"],
  },
};

/**
 * Taken from the constant itself, so an entry added above reaches both types below without a
 * second list to keep in step.
 */
type Settings = typeof CLASS_SETTINGS;
/**
 * The value that each setting holds, by the same keys. The constant has no `as const`, so its
 * choices widen: `video_settings` is any string here and `skills_rating_scale` any number, and the
 * compiler won't catch a value that isn't among the choices.
 */
export type ClassSettings = {
  /**
   * Whatever has no `choices` falls through to boolean, even an entry without `isOn`. With `as
   * const` the lists would become readonly, no longer match this mutable array, and turn into
   * booleans as well.
   */
  [Key in keyof Settings]: Settings[Key] extends { choices: (infer Choice)[] } ? Choice : boolean;
};
/**
 * The keys of the settings that are on or off, as a union, for code that must not be handed a
 * setting with choices.
 */
export type ClassSwitch = {
  /**
   * Each key maps to its own name or to `never`, and the lookup by all keys joins the results,
   * where `never` vanishes: `parent_access` stays, `folder_selection_mode` drops out. A `hint`
   * beside `isOn` makes no difference.
   */
  [Key in keyof Settings]: Settings[Key] extends { isOn: boolean } ? Key : never;
}[keyof Settings];
