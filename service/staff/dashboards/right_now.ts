/*
 * Counts what has happened within the last hour and answers with a small HTML page that loads
 * itself again every 30 seconds. Each entry of the list is one row of the page: its query gets the
 * same start time and must yield a single count.
 */
import type { StaffRequest } from "../rights";

const HOUR = 3600;

/**
 * Sessions without a person are counted by their class, and UNION drops repeats, so ten such
 * sessions in one class add one.
 */
const COUNTS: [title: string, sql: string][] = [
  [
    "People on Kivora",
    `SELECT count(*) FROM (
       SELECT person_id FROM presence WHERE last_date > @since
       UNION SELECT class_id FROM session WHERE person_id IS NULL AND last_used > @since)`,
  ],
  ["New posts", "SELECT count(*) FROM item WHERE is_listed = 1 AND create_date > @since"],
  ["New comments", "SELECT count(*) FROM item_comment WHERE create_date > @since"],
  ["New messages", "SELECT count(*) FROM message WHERE create_date > @since"],
  ["New accounts", "SELECT count(*) FROM person WHERE create_date > @since"],
];

/** The last hour, on a page of its own that keeps itself up to date. */
export function rightNow({ service, db, context }: StaffRequest): Response | Promise<Response> {
  const since = service.now() - HOUR;
  // Titles are constants and values are numbers, so nothing is escaped; text from the database
  // would need it.
  const rows = COUNTS.map(([title, sql]) => `<tr><th>${title}<td>${db.count(sql, { since })}`).join("");
  return context.html(
    `<!doctype html><html lang="en"><meta charset="utf-8"><meta http-equiv="refresh" content="30">
     <meta name="viewport" content="width=device-width"><title>The last hour</title>
     <style>body{font:18px/1.5 sans-serif;margin:24px;color:#333}th{padding-right:32px;text-align:start;font-weight:400}
     td{text-align:end;font-weight:700}</style><h1>The last hour</h1><table>${rows}</table></html>`,
    200,
    {
      "cache-control": "no-store",
      "content-security-policy": "default-src 'none'; style-src 'unsafe-inline'",
    },
  );
}
