/*
 * Turns a class record and its blog record into named lists of label and value rows, ready to be
 * drawn section by section. settingSections builds the lists from the record and the current
 * flags, translating stored codes through small tables and leaving out rows that depend on a
 * switched-off setting or flag. A separate helper, shorten, cuts long names to one line.
 */
import type { ReactNode } from "react";
import { SKILL_RATING_SCALE_OPTIONS } from "../../console/constants/states";
import { flagStore } from "../../core/flags/flag_store";
import type { SupportClassData } from "../../core/records/staff";
import styles from "./support.module.css";

export interface Setting {
  label: string;
  note?: string;
  /** True and false are written as words. */
  value: ReactNode;
}

/**
 * Partial, so a lookup may give undefined: a stored code without an entry leaves the row's value
 * undefined, unless the caller supplies a fallback.
 */
type Texts = Partial<Record<string, string>>;

const SIGN_IN: Texts = {
  class_code: "Class Code - Shared Devices",
  class_code_single_student: "Class Code - 1:1 Devices",
  google: "Email/Google",
};
const FOLDERS: Texts = { never: "Never", teacher: "Teachers", teacher_student: "Students & Teachers" };
/**
 * For a code missing here, settingSections falls back to the medium text.
 */
const VIDEO: Texts = {
  hd: "HD / slowest upload (720p)",
  hq: "High quality / slower upload (480p)",
  medium: "Medium quality / faster upload (320p)",
};
/**
 * Used when the class has no rating scale stored, or 0.
 */
const USUAL_SCALE = 4;

/** Names fill one line. */
export function shorten(name: string, most = 40): string {
  // At 40 characters a name stays whole; at 41 it becomes the first 40 plus an ellipsis. trimEnd
  // drops a space left at the cut, so the result may be shorter.
  return name.length > most ? `${name.slice(0, most).trimEnd()}…` : name;
}

/** How a class is set up, as its teachers call it. */
export function settingSections({ class_data, blog_data }: SupportClassData) {
  const { theme, skills_color_scheme_colors: colors } = class_data;
  // With || a stored 0 becomes 4 too, which ?? would not do. The number is then looked up among
  // the options, and one without a match leaves the value undefined.
  const scale = class_data.skills_rating_scale || USUAL_SCALE;
  // Gives a list to be spread in place, empty when the rows are hidden. The rows are built before
  // the call, whether shown or not, so their values must be readable even then.
  const onlyIf = (isShown: boolean, ...settings: Setting[]) => (isShown ? settings : []);
  // satisfies checks the lists against Setting while keeping the section names known to callers,
  // so a misspelt section fails to compile. blog_data may be absent: its switches then count as
  // false and its texts stay undefined.
  return {
    class: [
      { label: "Class name", value: class_data.name },
      { label: "Grade level", value: class_data.grade_level },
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
      { label: "Student sign in mode", value: SIGN_IN[class_data.student_sign_in_mode_v2] },
      { label: "Enable student likes", value: class_data.student_likes_enabled },
      { label: "Enable student comments", value: class_data.student_comments_enabled },
      ...onlyIf(class_data.student_comments_enabled, {
        label: "New comments require approval",
        value: class_data.student_comments_require_approval,
      }),
      { label: "Students can see each other's work", value: class_data.approved_items_visible_to_class },
      { label: "New items require approval", value: !class_data.auto_approval },
      { label: "Enable item editing", value: class_data.student_editing_enabled },
      ...onlyIf(flagStore.isOn("enable_sample_student"), {
        label: "Enable sample student",
        value: class_data.sample_student_enabled,
      }),
    ],
    families: [
      { label: "Enable family access", value: class_data.parent_access },
      { label: "Enable family sharing", value: class_data.parent_item_sharing_enabled },
      { label: "Enable family likes", value: class_data.likes_enabled },
      { label: "Enable family comments", value: class_data.comments_enabled },
      ...onlyIf(class_data.comments_enabled, {
        label: "New comments require approval",
        value: class_data.comments_require_approval,
      }),
    ],
    blog: [
      { label: "Enable blog", value: class_data.blog_enabled },
      ...onlyIf(class_data.blog_enabled, {
        label: "Students can post to blog",
        value: class_data.can_student_blog,
      }),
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
    folders: [{ label: "Show add to folder step", value: FOLDERS[class_data.folder_selection_mode] }],
    skills: [
      ...onlyIf(
        flagStore.isOn("show-rating-scale-class-setting"),
        {
          label: "Skills Rating Scale",
          value: SKILL_RATING_SCALE_OPTIONS.find(({ value }) => value === scale)?.text,
        },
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
      { label: "Enable Rating Skill", value: class_data.summary_skill_enabled },
    ],
    other: [
      { label: "Save to camera roll", value: class_data.save_to_camera_roll_enabled },
      { label: "Video Quality", value: VIDEO[class_data.video_settings] ?? VIDEO.medium },
    ],
  } satisfies Record<string, Setting[]>;
}

/**
 * The color goes unchanged into the style, so it has to be something CSS accepts as a background.
 */
function Swatch({ color }: { color: string }) {
  return <span className={styles.swatch} style={{ background: color }} />;
}
