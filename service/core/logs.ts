/*
 * Writes one report as a row, its texts cut to fixed lengths, then trims the table.
 */
import type { ApiRequest } from "../http/api";

const KEPT_REPORTS = 1000;

/** A report of a page's logger. The newest are kept in the table "client_log". */
export function keepLogReport({ db, service, parameters, session }: ApiRequest): void {
  // JSON.stringify leaves out undefined members, so the two that have columns of their own aren't
  // stored twice.
  const details = { ...parameters.all(), msg: undefined, level: undefined };
  db.run(
    `INSERT INTO client_log (person_id, level, message, details, create_date)
     VALUES (@personId, @level, @message, @details, @now)`,
    {
      personId: session?.personId,
      level: (parameters.optionalText("level") ?? "log").slice(0, 10),
      message: (parameters.optionalText("msg") ?? "").slice(0, 1000),
      details: JSON.stringify(details).slice(0, 100_000),
      now: service.now(),
    },
  );
  // After the insert, so that the new report counts among those kept.
  db.keepNewest("client_log", KEPT_REPORTS);
}
