import type { ClassSettings } from "../../src/core/records/school";
import { refused } from "../http/errors";
import type { Parameters } from "../http/parameters";
import type { Session } from "../rights";
import type { Database } from "../database/database";
import { isAwayFromSchool } from "./networks";

/** What each setting can be: the first choice, or the value of a switch, is that of new classes. */
const SETTINGS: {
  [Key in keyof ClassSettings]: ClassSettings[Key] extends boolean ? boolean : ClassSettings[Key][];
} = {
  grade_level: ["other", "Pre-K", "K", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "12"],
  student_sign_in_mode_v2: ["class_code", "class_code_single_student", "google", "email"],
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

export const SKILL_COLORS: Record<string, string[]> = {
  traffic: ["#AEB2BA", "#D50101", "#C84B0E", "#9A5B00", "#2C7A4B", "#0B7285", "#396FBF"],
  ocean: ["#AEB2BA", "#7FB2D9", "#5B93CB", "#396FBF", "#2E5999", "#24477B", "#18325A"],
  plain: ["#AEB2BA", "#8E96A6", "#7A8494", "#5E6676", "#4A5568", "#333333", "#1F1F1F"],
};

export const GRADE_LEVELS: readonly string[] = SETTINGS.grade_level;

/** From the youngest to the oldest, then those without a grade. */
export function gradeOrder(grade: string): number {
  const place = SETTINGS.grade_level.indexOf(grade);
  return place > 0 ? place : SETTINGS.grade_level.length;
}

/** Kept with the settings of a class, but chosen in pickers of their own. */
export interface ClassLook {
  icon?: string;
  theme_id?: string;
}

/** For classes that have never had one. */
const USUAL_ICON = "sprout";

/** The stored changes of a class over the usual values. */
export function classSettings(stored: string): ClassSettings & ClassLook {
  const usual = Object.entries(SETTINGS).map(([key, value]) => [
    key,
    Array.isArray(value) ? value[0] : value,
  ]);
  return {
    icon: USUAL_ICON,
    ...(Object.fromEntries(usual) as ClassSettings),
    ...(JSON.parse(stored) as Partial<ClassSettings>),
  };
}

/** As they hold for whoever asks: students who are away from school may see nobody's work but their own. */
export function settingsFor(
  db: Database,
  session: Session | null,
  { org_id, settings: stored }: { org_id: string | null; settings: string },
): ClassSettings & ClassLook {
  const settings = classSettings(stored);
  return session?.method === "home_learning" || isAwayFromSchool(db, org_id, session?.address)
    ? { ...settings, approved_items_visible_to_class: false }
    : settings;
}

const OLDER_NAMES: Partial<Record<string, string>> = { student_sign_in_mode_v2: "student_sign_in_mode" };

/** The settings that a request changes. Its other parameters are none of them. */
export function changedClassSettings(parameters: Parameters): Partial<ClassSettings> {
  const changes: Record<string, unknown> = {};
  for (const [key, usual] of Object.entries(SETTINGS)) {
    const name = parameters.has(key) ? key : OLDER_NAMES[key];
    if (!name || !parameters.has(name)) continue;
    const typed = parameters.text(name);
    const value =
      typeof usual === "boolean" ? parameters.flag(name) : usual.find((choice) => String(choice) === typed);
    if (value === undefined) {
      throw refused("This setting has no such value.", `"${name}" can't be "${typed}".`);
    }
    changes[key] = value;
  }
  return changes as Partial<ClassSettings>;
}
