/*
 * Lets staff look up people by email and make teachers ambassadors. The status and its two dates
 * stand in the person's settings, while the dates of training and application are queried from
 * tables of their own. `datesOf` joins both kinds for the two replies, and `isAmbassador` reads
 * the settings in the row it is given, so a row fetched before a change still shows the old
 * status.
 */
import type {
  AmbassadorDates,
  AmbassadorSummary,
  AmbassadorUpdate,
} from "../../../src/core/records/support_tools";
import { changePersonSettings, personSettings } from "../../people/person_settings";
import type { Database } from "../../database/database";
import { personRow, type PersonRow } from "../../people/rows";
import { isTeacher } from "../../people/listed_teachers";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { foundByEmail, typedList } from "./typed_list";

export function ambassadorSummary(request: StaffRequest): AmbassadorSummary {
  const { db } = request;
  return {
    results: {
      person_dict: Object.fromEntries(
        foundByEmail(request).map((row) => [
          row.person_id,
          {
            name: row.display_name,
            email: row.email ?? "",
            person_obj_is_valid: isTeacher(db, row.person_id),
            person_is_ambassador: isAmbassador(row),
            ...datesOf(db, row),
          },
        ]),
      ),
    },
  };
}

const isAmbassador = (row: PersonRow) => personSettings(row).community_status === "ambassador";

function datesOf(db: Database, row: PersonRow): AmbassadorDates {
  const { person_id } = row;
  const { became_community_status, first_became_community_status } = personSettings(row);
  // Covers two ways of having no date: `max` over no rows gives a row with null, the plain query
  // gives no row at all. Both end as undefined.
  const latest = (sql: string) => db.get<{ date: number | null }>(sql, { person_id })?.date ?? undefined;
  return {
    last_ambassador_training_date: latest(
      "SELECT max(complete_date) AS date FROM completed_course WHERE person_id = @person_id",
    ),
    became_ambassador_on: became_community_status,
    ambassador_application_received_date: latest(
      "SELECT create_date AS date FROM ambassador_application WHERE person_id = @person_id",
    ),
    first_became_ambassador_date: first_became_community_status,
  };
}

/** Teachers become ambassadors; all others stay what they are. Who is one already keeps the day of it. */
export function makeAmbassadors(request: StaffRequest): AmbassadorUpdate {
  const { service, db, parameters } = request;
  // Ids that belong to nobody become an empty list, which `flatMap` drops, so they are missing
  // from the reply too.
  const rows = typedList(parameters, "teacher_ids").flatMap((id) => personRow(db, id) ?? []);
  const today = service.now();
  // One transaction for everybody: if one change throws, nobody's settings are changed.
  db.transaction(() => {
    for (const row of rows) {
      const { person_id } = row;
      if (isAmbassador(row) || !isTeacher(db, person_id)) continue;
      // The first date survives a later appointment. Somebody with a first date of 100 who is
      // appointed again at 900 gets 900 as `became_community_status` and keeps 100 as the first.
      changePersonSettings(db, person_id, {
        community_status: "ambassador",
        became_community_status: today,
        first_became_community_status: personSettings(row).first_became_community_status ?? today,
      });
      noteDeed(request, person_id, "became an ambassador");
    }
  });
  // Read again, since `rows` still hold the settings from before the transaction. People who were
  // passed over are in the reply as well, with the status they have.
  const changed = rows.map(({ person_id }) => personRow(db, person_id)!);
  return {
    result: Object.fromEntries(
      changed.map((row) => [
        row.person_id,
        { name: row.display_name, is_ambassador: isAmbassador(row), ...datesOf(db, row) },
      ]),
    ),
  };
}
