/*
 * Moves a school's data to another region in two steps. The request checks the school and the
 * region, marks the move as in progress and starts a job; the job then writes the new region,
 * marks the move as completed and has a mail sent. The status in the school's settings ties the
 * two together and keeps a second move from starting meanwhile.
 */
import { DATA_REGIONS, type RegionReply } from "../../../../src/core/records/staff_data";
import { noteDeed } from "../../../core/deeds";
import type { StaffRequest } from "../../rights";
import { staffJob } from "../jobs";
import { orgRow } from "../../../people/rows";
import { changeSchoolSettings, schoolSettings } from "../../../people/school_settings";

/** On one's own machine there is one place for all data: only the school's record says that it has moved. */
const moving = staffJob<{ orgId: string; region: string }>({
  name: "data_region",
  subject: "The school's data has moved",
  work(job) {
    const { db, param } = job;
    const { orgId, region } = param;
    // `moveToRegion` has checked the region before the job starts, so the name is there.
    const data_region_pretty = DATA_REGIONS[region]!;
    changeSchoolSettings(db, orgId, {
      data_region: region,
      data_region_pretty,
      data_region_migration_status: "completed",
    });
    noteDeed(job, orgId, `data moved to ${data_region_pretty}`);
    return `The data of ${orgRow(db, orgId)?.name ?? orgId} lies in this region now: ${data_region_pretty}.`;
  },
});

export function moveToRegion(request: StaffRequest): RegionReply {
  const { db, parameters } = request;
  const [orgId, region] = [parameters.text("org_id"), parameters.text("data_region")];
  const school = orgRow(db, orgId);
  const { data_region, data_region_migration_status: status } = schoolSettings(school);
  // The first reason that fits wins. A school that never moved has no status and passes; one with
  // "uk" and "completed" that is asked for "uk" passes the third test and is refused by the
  // fourth.
  const refusal = !school
    ? "This school no longer exists."
    : !Object.hasOwn(DATA_REGIONS, region)
      ? "There is no such region."
      : status && status !== "completed"
        ? "The school's data is moving already."
        : data_region === region
          ? "The school's data is there already."
          : undefined;
  if (refusal) return { success: false, message: refusal };
  // Has to come before the job starts, or it could overwrite the "completed" that the job writes.
  changeSchoolSettings(db, orgId, { data_region_migration_status: "in_progress" });
  moving(request, { orgId, region });
  return {
    success: true,
    message: `The data of ${school!.name} is moving. You will receive an email once it is complete.`,
  };
}
