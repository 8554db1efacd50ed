import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { overtaken, refused } from "../../http/errors";
import { idsIn, textOf } from "../../http/json_values";
import { isStudentOf } from "../../people/rights";
import { classRow } from "../../people/rows";
import { allow, type Session } from "../../rights";
import { changeItem, itemRow, taggedPeople } from "../items";
import { ARCHIVED, isMaker, noLongerInClass, presentClass } from "./judge_upload";

/**
 * A student who was moved while they worked, or whose class has ended, takes it along: in the class where they are now it is a
 * post of their own. On the device of a class nobody knows their other ones.
 */
export function takeAlong(
  { db, session, parameters }: ApiRequest<Session>,
  manifest: ItemUploadManifest,
  itemId: string,
): void {
  const { personId, kind } = session;
  const stored = itemRow(db, itemId);
  const isPosted = stored && (stored.is_listed || stored.attachment_target_type);
  const classId = (isPosted ? undefined : stored?.class_id) ?? textOf(manifest.class_id, 200);
  const former = db.get<{ leave_date: number | null }>(
    `SELECT leave_date FROM class_member JOIN class USING (class_id)
     WHERE class_id = @classId AND person_id = @personId AND role = 'student'
       AND (leave_date IS NOT NULL OR archive_date IS NOT NULL)`,
    { classId, personId },
  );
  if (!former || kind !== "person" || (stored && !isMaker(session, stored))) return;
  const goOnIn = (class_id: string | null) =>
    Object.assign(manifest, { class_id, in_response_to_prompt_id: undefined });
  if (isPosted) {
    // It has gone along already, but its maker hasn't heard of it.
    if (stored.class_id !== classId) goOnIn(stored.class_id);
    return;
  }
  const hasLeft = former.leave_date !== null;
  const present = presentClass(db, personId);
  if (!present && hasLeft) throw noLongerInClass();
  // The page keeps their work, and offers it in their next class.
  allow(present !== undefined);
  const { class_id, class_name } = present;
  if (!parameters.flag("keep_both")) {
    throw overtaken(
      hasLeft ? "You Aren't in This Class Any More" : ARCHIVED,
      `Your work can still go into your journal in ${class_name}.`,
      { is_warning: true, error_alert_button: { title: "Add to Journal", action: "continue" } },
    );
  }
  goOnIn(class_id);
  if (stored) changeItem(db, itemId, { class_id, in_response_to_prompt_id: null });
}

/** Whose of the chosen students a post can be. It stays with those who have left since it first arrived. */
export function presentStudents(
  db: Database,
  { tagged_person_id_list }: ItemUploadManifest,
  { itemId, classId }: { itemId: string; classId: string },
): string[] {
  const owners = taggedPeople(db, itemId);
  return idsIn(tagged_person_id_list).filter((id) => owners.includes(id) || isStudentOf(db, id, classId));
}

/** Teachers may post for nobody, but not unawares: all whom they have chosen may have left while they worked. */
export function refuseForNobody(
  { db, parameters }: ApiRequest<Session>,
  manifest: ItemUploadManifest,
  place: { itemId: string; classId: string },
): void {
  const hasChosen = idsIn(manifest.tagged_person_id_list).length > 0;
  if (!hasChosen || presentStudents(db, manifest, place).length) return;
  const title = "Nobody You Chose Is in This Class Any More";
  // A draft waits for a student.
  if (manifest.is_draft) throw refused(title, "Your work is still here. Please choose somebody else.");
  if (parameters.flag("keep_both")) return;
  throw overtaken(title, "Your work can still go into the class journal, without a name.", {
    is_warning: true,
    error_alert_button: { title: "Add to Journal", action: "continue" },
  });
}

/** On the device of a class: whether a student's work for another one has to go on here. */
export function hasLeftClass({ db, session, parameters }: ApiRequest<Session>): { has_left: boolean } {
  const classId = parameters.text("class_id");
  const isOver = classRow(db, classId)?.archive_date != null;
  return { has_left: isOver || !isStudentOf(db, session.personId, classId) };
}
