import { repeat } from "../background";
import type { Service } from "../service";

/** Milliseconds. */
const TICK = 500;

/** Activities appear and end by themselves when their time has come. Answers how to stop it. */
export function startClock(service: Service): () => void {
  settleDates(service);
  return repeat(TICK, "Beginning and ending activities", () => settleDates(service));
}

function settleDates({ db, now }: Service): void {
  db.run("UPDATE activity SET state = 'published' WHERE state = 'scheduled' AND publish_date <= @now", {
    now: now(),
  });
  db.run(
    `UPDATE activity SET state = 'archived', is_pinned = 0, pin_date = NULL
     WHERE state = 'published' AND archives_when_due = 1 AND due_date <= @now`,
    { now: now() },
  );
}
