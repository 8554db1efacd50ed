import type { ClassSettings } from "../../../src/core/records/class_settings";
import { classSettings, type ClassLook } from "../../people/class_settings";
import type { ClassRow } from "../../people/rows";
import type { Service } from "../../service";
import { signOutStudents } from "./sign_out_students";

/** Writes settings into a class, whoever has decided them, and does what follows from it. Call it in a transaction. */
export function changeSettings(
  service: Service,
  { class_id, settings }: Pick<ClassRow, "class_id" | "settings">,
  changes: Partial<ClassSettings> & ClassLook,
): void {
  const before = classSettings(settings);
  const isChanged = (key: keyof ClassSettings) => changes[key] !== undefined && changes[key] !== before[key];
  service.db.change("class", { class_id, settings: changes });
  if (isChanged("skills_rating_scale")) {
    convertRatings(service, class_id, before.skills_rating_scale, changes.skills_rating_scale!);
  }
  // Devices keep what their students saw until now.
  if (isChanged("student_sign_in_mode_v2") || isChanged("approved_items_visible_to_class")) {
    signOutStudents(service, class_id);
  }
}

/**
 * Whoever had a star keeps one, and whoever had all has all. Fewer stars make ratings equal that weren't, so each is converted
 * from what the teacher gave, and a class that goes back to its former number has its former ratings.
 */
function convertRatings({ db }: Service, classId: string, oldScale: number, newScale: number): void {
  db.run(
    `UPDATE item_skill SET share = coalesce(share, score / (1.0 * @oldScale)),
       score = max(1, round(coalesce(share, score / (1.0 * @oldScale)) * @newScale))
     WHERE score > 0 AND item_id IN (SELECT item_id FROM item WHERE class_id = @classId)`,
    { classId, oldScale, newScale },
  );
}
