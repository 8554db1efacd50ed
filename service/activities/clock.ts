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
  // Where Kivora was off for all of its days, nobody has seen it yet: its teacher says when it ends.
  db.run(
    `UPDATE activity SET state = 'published', archives_when_due = iif(due_date <= @now, 0, archives_when_due)
     WHERE state = 'scheduled' AND publish_date <= @now`,
    { now: now() },
  );
  db.run(
    `UPDATE activity SET state = 'archived', is_pinned = 0, pin_date = NULL
     WHERE state = 'published' AND archives_when_due = 1 AND due_date <= @now`,
    { now: now() },
  );
}
