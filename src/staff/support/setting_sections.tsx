/*
 * Builds the rows of label and value that the class screen shows, grouped by section. Many labels
 * come from the shared CLASS_SETTINGS table, while codes such as the sign-in mode or video quality
 * are translated into text first. Rows that depend on another setting or on a feature flag are
 * left out when that is off. Flags are read during the call, so the result reflects that moment.
 */
import type { ReactNode } from "react";
import { FOLDER_OPTIONS, SIGN_IN_OPTIONS, textOf } from "../../classes";
import { SKILL_RATING_SCALE_OPTIONS } from "../../console/constants/states";
import { flagStore } from "../../core/flags/flag_store";
import { CLASS_SETTINGS, type ClassSettings } from "../../core/records/class_settings";
import type { SupportClassData } from "../../core/records/staff";
import styles from "./support.module.css";

export interface Setting {
  label: string;
  note?: string;
  /** True and false are written as words. */
  value: ReactNode;
}

/**
 * A code without an entry gets the medium text in settingSections.
 */
const VIDEO: Partial<Record<string, string>> = {
  hd: "HD / slowest upload (720p)",
  hq: "High quality / slower upload (480p)",
  medium: "Medium quality / faster upload (320p)",
};
const USUAL_SCALE = 4;

/** Names fill one line. */
export function shorten(name: string, most = 40): string {
  // Length is counted in UTF-16 units. With most at 80, as for blog names, an 81-unit name keeps
  // its first 80, less any space at the cut, and gains the ellipsis.
  return name.length > most ? `${name.slice(0, most).trimEnd()}…` : name;
}

/** How a class is set up, as its teachers call it. */
export function settingSections({ class_data, blog_data }: SupportClassData) {
  const { theme, skills_color_scheme_colors: colors } = class_data;
  // A missing scale or a stored 0 becomes 4 for the search among the options. If no option
  // matches, undefined goes to setting, whose default parameter then puts the stored value itself
  // in the row.
  const scale = class_data.skills_rating_scale || USUAL_SCALE;
  // The rows arrive already built, so a false condition hides them but doesn't keep their values
  // from being read.
  const onlyIf = (isShown: boolean, ...settings: Setting[]) => (isShown ? settings : []);
  /** Some are told in other words than they are stored. */
  const setting = (name: keyof ClassSettings, value: ReactNode = class_data[name]) => ({
    label: CLASS_SETTINGS[name].label,
    value,
  });
  // The class screen uses the label as row key, so two rows of one section mustn't share one. The
  // stored auto_approval is turned round: true is shown as NO. Without blog_data the blog's own
  // switches read false, and its name and description are undefined.
  return {
    class: [
      { label: "Class name", value: class_data.name },
      setting("grade_level"),
      {
        label: "Class Theme",
        value: (
          <span className={styles.line}>
            <Swatch color={theme.color} /> <span style={{ color: theme.color }}>{theme.name}</span>
          </span>
        ),
      },
    ],
    students: [
      setting("student_sign_in_mode_v2", textOf(SIGN_IN_OPTIONS, class_data.student_sign_in_mode_v2)),
      setting("student_likes_enabled"),
      setting("student_comments_enabled"),
      ...onlyIf(class_data.student_comments_enabled, setting("student_comments_require_approval")),
      setting("approved_items_visible_to_class"),
      setting("auto_approval", !class_data.auto_approval),
      setting("student_editing_enabled"),
      ...onlyIf(flagStore.isOn("enable_sample_student"), setting("sample_student_enabled")),
    ],
    families: [
      setting("parent_access"),
      setting("parent_item_sharing_enabled"),
      setting("likes_enabled"),
      setting("comments_enabled"),
      ...onlyIf(class_data.comments_enabled, setting("comments_require_approval")),
    ],
    blog: [
      setting("blog_enabled"),
      ...onlyIf(class_data.blog_enabled, setting("can_student_blog")),
      { label: "Show folders on class blog", value: blog_data?.show_folders ?? false },
      {
        label: "Enable comments on class blog",
        note: "All blog comments require approval",
        value: blog_data?.comments_enabled ?? false,
      },
      {
        label: "Password protect class blog",
        note: "People will need a password to view this blog",
        value: blog_data?.password_enabled ?? false,
      },
      { label: "Blog Name", value: blog_data?.name },
      { label: "Blog Description", value: blog_data?.description },
    ],
    folders: [setting("folder_selection_mode", textOf(FOLDER_OPTIONS, class_data.folder_selection_mode))],
    skills: [
      ...onlyIf(
        flagStore.isOn("show-rating-scale-class-setting"),
        setting("skills_rating_scale", SKILL_RATING_SCALE_OPTIONS.find(({ value }) => value === scale)?.text),
        {
          label: "Skills Color Scheme",
          value: (
            <span className={styles.line}>
              {/* The first stands for "not rated". */}
              {colors.slice(1).map((color) => (
                <Swatch key={color} color={color} />
              ))}
              ({class_data.skills_color_scheme_id || "default"})
            </span>
          ),
        },
      ),
      setting("summary_skill_enabled"),
    ],
    other: [
      setting("save_to_camera_roll_enabled"),
      setting("video_settings", VIDEO[class_data.video_settings] ?? VIDEO.medium),
    ],
  } satisfies Record<string, Setting[]>;
}

function Swatch({ color }: { color: string }) {
  return <span className={styles.swatch} style={{ background: color }} />;
}
