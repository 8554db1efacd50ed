import type { ClassSettings } from "../../src/core/records/class_settings";
import type { SchoolDefaults } from "../../src/core/records/school";
import type { Database } from "../database/database";
import type { ClassLook } from "./class_settings";
import { randomIcon } from "./icons";
import { orgRow } from "./rows";
import { schoolSettings } from "./school_settings";

/** What a school decides for all its classes: by its name for it, what it is in the settings of a class. */
export const CLASS_CHOICES = {
  approved_items_visible_to_class: "approved_items_visible_to_class",
  student_likes_enabled: "student_likes_enabled",
  student_comments_enabled: "student_comments_enabled",
  student_editing_enabled: "student_editing_enabled",
  parent_sharing_enabled: "parent_item_sharing_enabled",
  summary_skill_enabled: "summary_skill_enabled",
  rating_scale: "skills_rating_scale",
} as const satisfies Partial<Record<keyof SchoolDefaults, keyof ClassSettings>>;

export function schoolChoices(db: Database, orgId: string | undefined): Record<string, unknown> {
  return { ...schoolSettings(orgRow(db, orgId)).default_class_settings };
}

/** As a new class keeps them: a picture, and what its school has decided where nothing else was chosen for it. */
export function settingsOfNewClass(
  db: Database,
  orgId: string | undefined,
  chosen: Partial<ClassSettings> = {},
): string {
  const choices = schoolChoices(db, orgId);
  const ofSchool = Object.entries(CLASS_CHOICES).map(([name, setting]) => [setting, choices[name]]);
  const { new_class_settings } = schoolSettings(orgRow(db, orgId));
  const look: ClassLook = { icon: randomIcon() };
  return JSON.stringify({ ...Object.fromEntries(ofSchool), ...new_class_settings, ...chosen, ...look });
}
