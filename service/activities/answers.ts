import { APPROVAL_STATUS, ActivityResponseStatus } from "../../src/core/records/enums";
import { IS_ASSIGNED, IS_IN_FEEDS, isInState } from "../access/activities";
import { IS_BEGUN } from "../access/posts";
import type { Database } from "../database/database";
import type { Service } from "../service";

/** An answer of one student. A post that several made together answers for each of them. */
export interface AnswerRow {
  prompt_id: string;
  person_id: string;
  item_id: string;
  approval_status: number;
  is_private: number;
  is_begun: number;
}

/** All answers to the activities, the newest first. A copy that nobody has posted or saved yet is none. */
export function answersTo(db: Database, promptIds: string[]): AnswerRow[] {
  return db.all<AnswerRow>(
    `SELECT in_response_to_prompt_id AS prompt_id, person_id, item_id, approval_status, is_private,
       ${IS_BEGUN} AS is_begun
     FROM json_each(@ids) JOIN item ON in_response_to_prompt_id = value JOIN item_person USING (item_id)
     WHERE is_listed = 1 ORDER BY create_date DESC`,
    { ids: JSON.stringify(promptIds) },
  );
}

/** What stands with a student's name: first what waits for the teacher, and a draft only where nothing else is. */
export function answerStatus(answers: Pick<AnswerRow, "approval_status">[]): ActivityResponseStatus {
  const has = (status: APPROVAL_STATUS) => answers.some(({ approval_status }) => approval_status === status);
  if (has(APPROVAL_STATUS.TO_BE_REVIEWED)) return ActivityResponseStatus.AWAITING_APPROVAL;
  if (has(APPROVAL_STATUS.APPROVED)) return ActivityResponseStatus.APPROVED;
  return has(APPROVAL_STATUS.DRAFT) ? ActivityResponseStatus.DRAFT : ActivityResponseStatus.NO_RESPONSE;
}

const ANSWER = `SELECT 1 FROM item JOIN item_person USING (item_id)
  WHERE in_response_to_prompt_id = activity.prompt_id AND is_listed = 1 AND person_id = @viewerId`;
const HAS_DRAFT = `EXISTS (${ANSWER} AND ${IS_BEGUN})`;
const HAS_ANSWER = `EXISTS (${ANSWER} AND approval_status != ${APPROVAL_STATUS.DRAFT})`;

/** What a student has still to do, has begun, and has done; about the person @viewerId. Who has answered may have more to finish. */
export const PROGRESS = {
  filter_to_needs_response: `NOT ${HAS_ANSWER} AND NOT ${HAS_DRAFT}`,
  filter_to_drafts: HAS_DRAFT,
  filter_to_has_response: HAS_ANSWER,
};

const IS_OPEN = isInState(({ isOpen }) => isOpen);

/** The number on the student's class: what is assigned to them, and not begun. */
export function countToDo(service: Pick<Service, "db">, personId: string, classId: string): number {
  return service.db.count(
    `SELECT count(*) FROM activity WHERE class_id = @classId AND ${IS_OPEN}
     AND ${IS_IN_FEEDS} AND ${IS_ASSIGNED} AND ${PROGRESS.filter_to_needs_response}`,
    { classId, viewerId: personId },
  );
}
