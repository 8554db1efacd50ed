import type { Database } from "../database/database";
import type { Service } from "../service";

/** Keeps who has changed something for others. What was done is told without secrets: many may read it. */
export function noteDeed(
  { db, service, session }: { db: Database; service: Service; session: { personId: string } },
  subjectId: string,
  deed: string,
): void {
  db.run(
    `INSERT INTO staff_deed (staff_id, subject_id, deed, create_date)
     VALUES (@staffId, @subjectId, @deed, @now)`,
    { staffId: session.personId, subjectId, deed, now: service.now() },
  );
}
