/*
 * Ends the classes of one school or of a whole district that began before a chosen moment, and
 * lists when the running ones began. Both ways of archiving find their scope through the
 * administrator's rights, then share one update, after which the devices of the ended classes are
 * signed out.
 */
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { administeredDistrict } from "../../people/administered_district";
import { administeredSchool } from "../../people/administered_school";
import { signOutDevices } from "../../classes/settings/sign_out_students";

type Request = ApiRequest<PersonSession>;

/** When the classes began that haven't ended. */
export function classDates(request: Request): { classes: { class_id: string; create_date: number }[] } {
  return {
    classes: request.db.all(
      "SELECT class_id, create_date FROM class WHERE org_id = @orgId AND archive_date IS NULL",
      { orgId: administeredSchool(request) },
    ),
  };
}

/** All that began before a moment end: at the turn of a school year. */
export function archiveOldSchoolClasses(request: Request): void {
  archive(request, "org_id = @scope", administeredSchool(request));
}

export function archiveOldDistrictClasses(request: Request): void {
  const districtId = administeredDistrict(request);
  archive(request, "org_id IN (SELECT org_id FROM org WHERE district_id = @scope)", districtId);
}

/**
 * The place is put into the SQL as it stands, so it must be fixed text; the scope is bound as a
 * value.
 */
function archive({ service, db, parameters }: Request, place: string, scope: string): void {
  const end = parameters.number("end_timestamp");
  if (end === undefined || end > service.now()) {
    throw refused("This date can't be used.", "Please choose a day that has passed.");
  }
  // A class that began exactly at the end stays. The ids returned are just those ended now, not
  // ones archived earlier.
  const ended = db.column(
    `UPDATE class SET archive_date = @now WHERE ${place} AND archive_date IS NULL AND create_date < @end
     RETURNING class_id`,
    { scope, end, now: service.now() },
  );
  if (!ended.length) throw refused("No classes from before this day are left to archive.");
  signOutDevices(service, ...ended);
}
