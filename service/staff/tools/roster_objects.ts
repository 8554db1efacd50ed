/*
 * Lets staff see which objects of a district's roster failed to sync, and sync chosen ones again.
 * Both requests first make sure that the district shares a roster; the second then gathers the
 * typed ids and hands them to a job, whose mail tells what became of them.
 */
import type { RosterObjects } from "../../../src/core/records/support_tools";
import { gone, refused } from "../../http/errors";
import { failedRecords, syncChosen } from "../../schools/roster_sync/chosen";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { staffJob } from "./jobs";
import { typedList } from "./typed_list";

/**
 * The names of the request's parameters. Their ids end up in one list, so the box an id was typed
 * in makes no difference.
 */
const BOXES = ["students", "teachers", "school_admins", "families", "classes", "schools"];

function syncedDistrict({ db, parameters }: StaffRequest): string {
  const id = parameters.text("district_id").trim();
  // Both columns must hold the id, so a school's own id isn't taken for a district's.
  if (!db.has("SELECT 1 FROM roster_sync WHERE scope_id = @id AND district_id = @id", { id })) {
    throw gone("No district with this id shares a roster.");
  }
  return id;
}

export function failedObjects(request: StaffRequest): RosterObjects {
  return failedRecords(request.service, syncedDistrict(request));
}

const syncing = staffJob<{ districtId: string; ids: string[] }>({
  name: "sync_roster_objects",
  subject: "The roster objects were synced",
  work(job) {
    const { districtId, ids } = job.param;
    const { synced, failed } = syncChosen(job.service, districtId, ids);
    noteDeed(job, districtId, `${synced.length} objects of the roster synced`);
    // Whatever is in neither list is unknown to the roster. With four ids, two synced and one
    // failed, the mail says "2 of 4" and names the fourth here.
    const unknown = ids.filter((id) => !synced.includes(id) && !failed.includes(id));
    return [
      `${synced.length} of ${ids.length} objects match the roster now.`,
      failed.length && `These can't be taken over, as the district's sync errors tell: ${failed.join(", ")}`,
      unknown.length && `The district shares nothing with these ids: ${unknown.join(", ")}`,
    ]
      .filter(Boolean)
      .join("\n");
  },
});

export function syncObjects(request: StaffRequest): void {
  const districtId = syncedDistrict(request);
  // An id typed in two boxes counts once. It is spread into an array because the job's parameters
  // are kept as JSON, which would lose a Set's content.
  const ids = [...new Set(BOXES.flatMap((box) => typedList(request.parameters, box)))];
  if (!ids.length) throw refused("Please enter the ids of what to sync.");
  syncing(request, { districtId, ids });
}
