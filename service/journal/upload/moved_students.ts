import type { ItemUploadManifest } from "../../../src/core/records/item_upload";
import type { ApiRequest } from "../../http/api";
import { overtaken } from "../../http/errors";
import { textOf } from "../../http/json_values";
import { isStudentOf } from "../../people/rights";
import type { Session } from "../../rights";
import { changeItem, itemRow } from "../items";
import { isMaker, noLongerInClass } from "./judge_upload";

/**
 * A student who was moved while they worked takes it along: in the class where they are now it is a post of their own. On the
 * device of a class nobody knows their other ones.
 */
export function takeAlong(
  { db, session, parameters }: ApiRequest<Session>,
  manifest: ItemUploadManifest,
  itemId: string,
): void {
  const { personId, kind } = session;
  const copy = itemRow(db, itemId);
  const isPosted = copy && (copy.is_listed || copy.attachment_target_type || !isMaker(session, copy));
  const classId = copy?.class_id ?? textOf(manifest.class_id, 200);
  const hasLeft = db.has(
    `SELECT 1 FROM class_member WHERE class_id = @classId AND person_id = @personId
       AND role = 'student' AND leave_date IS NOT NULL`,
    { classId, personId },
  );
  if (!hasLeft || isPosted || kind !== "person") return;
  const present = db.get<{ class_id: string; class_name: string }>(
    `SELECT class_id, class_name FROM class_student JOIN class USING (class_id)
     WHERE person_id = @personId AND archive_date IS NULL ORDER BY join_date DESC`,
    { personId },
  );
  if (!present) throw noLongerInClass();
  const { class_id, class_name } = present;
  if (!parameters.flag("keep_both")) {
    throw overtaken(
      "You Aren't in This Class Any More",
      `Your work can still go into your journal in ${class_name}.`,
      { is_warning: true, error_alert_button: { title: "Add to Journal", action: "continue" } },
    );
  }
  Object.assign(manifest, { class_id, in_response_to_prompt_id: undefined });
  if (copy) changeItem(db, itemId, { class_id, in_response_to_prompt_id: null });
}

/** On the device of a class: whether a student's work for another one has to go on here. */
export function hasLeftClass({ db, session, parameters }: ApiRequest<Session>): { has_left: boolean } {
  return { has_left: !isStudentOf(db, session.personId, parameters.text("class_id")) };
}
