import type { PersonSession } from "../rights";
import type { StaffRequest } from "./rights";

/** Keeps who has changed something for others. What was done is told without secrets: many may read it. */
export function noteDeed(
  {
    db,
    service,
    session,
  }: Pick<StaffRequest, "db" | "service"> & { session: Pick<PersonSession, "personId"> },
  subjectId: string,
  deed: string,
): void {
  db.run(
    `INSERT INTO staff_deed (staff_id, subject_id, deed, create_date)
     VALUES (@staffId, @subjectId, @deed, @now)`,
    { staffId: session.personId, subjectId, deed, now: service.now() },
  );
}
