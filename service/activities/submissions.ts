import { ActivityLibraryAudience, ActivityLibrarySubmissionStatus } from "../../src/core/records/enums";
import type { Service } from "../service";
import { activityRow, type ActivityRow } from "../access/activities";
import { audiencesOf, changeActivity, returnToAuthor } from "./activities";

const { COMMUNITY_SUBMISSION_QUEUE, COMMUNITY_PROD_V2 } = ActivityLibraryAudience;
const { APPROVED, WAITING_FOR_APPROVAL, REJECTED, NOT_SUBMITTED } = ActivityLibrarySubmissionStatus;

/** Written by somebody at a school that only serves to try Kivora out. It never appears in the community. */
export const IS_TEST = `EXISTS (
  SELECT 1 FROM person_role JOIN org ON org_id = scope_id LEFT JOIN district USING (district_id)
  WHERE person_id = activity.author_id AND (json_extract(org.settings, '$.is_test') = 1
    OR json_extract(district.settings, '$.is_test') = 1
    OR EXISTS (SELECT 1 FROM school_record WHERE school_record.org_id = org.org_id AND is_test = 1)))`;

/** The community's editors look at an activity before others find it; so they do after each change. */
export function offerToCommunity(service: Pick<Service, "db" | "now">, prompt_id: string): void {
  setAudiences(service, prompt_id, [COMMUNITY_SUBMISSION_QUEUE], [COMMUNITY_PROD_V2]);
  service.db.put("activity_submission", { prompt_id, submission_date: service.now() });
}

/** What has changed isn't what they have approved. The activities of a lesson are there with the lesson. */
export function offerAgain(
  service: Pick<Service, "db" | "now">,
  { prompt_id, container_id }: Pick<ActivityRow, "prompt_id" | "container_id">,
): void {
  const offered = activityRow(service, container_id ?? prompt_id);
  if (offered?.submission_status === APPROVED) offerToCommunity(service, offered.prompt_id);
}

/** What was sent to the community follows from where the activity stands. */
export function setAudiences(
  { db }: Pick<Service, "db">,
  prompt_id: string,
  added: string[],
  removed: string[],
): void {
  for (const audience of removed) {
    db.remove("activity_audience", { prompt_id, audience });
  }
  for (const audience of added) db.put("activity_audience", { prompt_id, audience });
  const audiences = audiencesOf(db, prompt_id);
  changeActivity(db, prompt_id, {
    submission_status: audiences.includes(COMMUNITY_PROD_V2)
      ? APPROVED
      : audiences.includes(COMMUNITY_SUBMISSION_QUEUE)
        ? WAITING_FOR_APPROVAL
        : NOT_SUBMITTED,
  });
  returnToAuthor(db, prompt_id);
}

export function approveForCommunity(service: Pick<Service, "db">, promptId: string): void {
  setAudiences(service, promptId, [COMMUNITY_PROD_V2], [COMMUNITY_SUBMISSION_QUEUE]);
}

/** Its author may change it and offer it again. */
export function rejectForCommunity(service: Pick<Service, "db">, promptId: string): void {
  setAudiences(service, promptId, [], [COMMUNITY_PROD_V2, COMMUNITY_SUBMISSION_QUEUE]);
  changeActivity(service.db, promptId, { submission_status: REJECTED });
}
