import { CLASS_SETTINGS, type ClassSettings } from "../../src/core/records/class_settings";
import { refused } from "../http/errors";
import type { Parameters } from "../http/parameters";
import type { Session } from "../rights";
import type { Database } from "../database/database";
import { isAwayFromSchool } from "./networks";

export const SKILL_COLORS: Record<string, string[]> = {
  traffic: ["#AEB2BA", "#D50101", "#C84B0E", "#9A5B00", "#2C7A4B", "#0B7285", "#396FBF"],
  ocean: ["#AEB2BA", "#7FB2D9", "#5B93CB", "#396FBF", "#2E5999", "#24477B", "#18325A"],
  plain: ["#AEB2BA", "#8E96A6", "#7A8494", "#5E6676", "#4A5568", "#333333", "#1F1F1F"],
};

export const GRADE_LEVELS: readonly string[] = CLASS_SETTINGS.grade_level.choices;

/** From the youngest to the oldest, then those without a grade. */
export function gradeOrder(grade: string): number {
  const place = GRADE_LEVELS.indexOf(grade);
  return place > 0 ? place : GRADE_LEVELS.length;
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
  const usual = Object.entries(CLASS_SETTINGS).map(([key, setting]) => [
    key,
    "choices" in setting ? setting.choices[0] : setting.isOn,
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
  for (const [key, setting] of Object.entries(CLASS_SETTINGS)) {
    const name = parameters.has(key) ? key : OLDER_NAMES[key];
    if (!name || !parameters.has(name)) continue;
    const typed = parameters.text(name);
    const value =
      "choices" in setting
        ? setting.choices.find((choice) => String(choice) === typed)
        : parameters.flag(name);
    if (value === undefined) {
      throw refused("This setting has no such value.", `"${name}" can't be "${typed}".`);
    }
    changes[key] = value;
  }
  return changes as Partial<ClassSettings>;
}
