import { DATA_REGIONS, type RegionReply } from "../../../../src/core/records/staff_data";
import type { Database } from "../../../database/database";
import { noteDeed } from "../../../core/deeds";
import type { StaffRequest } from "../../rights";
import { staffJob } from "../jobs";
import { changeSchoolSettings } from "../../../school/school_settings";

interface School {
  name: string;
  region: string | null;
  status: string | null;
}

function schoolOf(db: Database, orgId: string): School | undefined {
  return db.get<School>(
    `SELECT name, json_extract(settings, '$.data_region') AS region,
       json_extract(settings, '$.data_region_migration_status') AS status
     FROM org WHERE org_id = @orgId`,
    { orgId },
  );
}

/** On one's own machine there is one place for all data: only the school's record says that it has moved. */
const moving = staffJob<{ orgId: string; region: string }>({
  name: "data_region",
  subject: "The school's data has moved",
  work(job) {
    const { db, param } = job;
    const { orgId, region } = param;
    const data_region_pretty = DATA_REGIONS[region]!;
    changeSchoolSettings(db, orgId, {
      data_region: region,
      data_region_pretty,
      data_region_migration_status: "completed",
    });
    noteDeed(job, orgId, `data moved to ${data_region_pretty}`);
    return `The data of ${schoolOf(db, orgId)?.name ?? orgId} lies in this region now: ${data_region_pretty}.`;
  },
});

export function moveToRegion(request: StaffRequest): RegionReply {
  const { db, parameters } = request;
  const [orgId, region] = [parameters.text("org_id"), parameters.text("data_region")];
  const school = schoolOf(db, orgId);
  const refusal = !school
    ? "This school no longer exists."
    : !Object.hasOwn(DATA_REGIONS, region)
      ? "There is no such region."
      : school.status && school.status !== "completed"
        ? "The school's data is moving already."
        : school.region === region
          ? "The school's data is there already."
          : undefined;
  if (refusal) return { success: false, message: refusal };
  changeSchoolSettings(db, orgId, { data_region_migration_status: "in_progress" });
  moving(request, { orgId, region });
  return {
    success: true,
    message: `The data of ${school!.name} is moving. You will receive an email once it is complete.`,
  };
}
