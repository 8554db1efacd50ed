import { orTell } from "../../console/alerts/or_tell";
import { orgDataManager } from "../../console/data/org_data_manager";
import { post } from "../../core/api/request";
import { TEACHER_SEPARATOR, type TransferReply } from "../../core/records/school_people";

/** Makes the accounts the school's to manage. True when it is done; a failure has been told. */
export async function transferTeachers(org_id: string, ids: readonly string[]): Promise<boolean> {
  const params = { org_id, teacher_ids: ids.join(TEACHER_SEPARATOR) };
  const reply = await orTell(post<TransferReply>("/api/org/bulk_transfer_teachers_into_org", params));
  if (reply) orgDataManager.updateOrgInfo(org_id, reply.org);
  return reply !== undefined;
}
