import type { Service } from "./service";

/** Seconds after which earlier failures no longer count. */
const MEMORY = 15 * 60;

/** How often something that can be guessed went wrong lately: a password, a code, or codes from one address. */
export function countFailures({ db, now }: Service, subject: string): number {
  return db.count("SELECT count FROM failure WHERE subject = @subject AND last_date > @since", {
    subject,
    since: now() - MEMORY,
  });
}

export function noteFailure(service: Service, subject: string): void {
  const { db, now } = service;
  const count = countFailures(service, subject) + 1;
  db.run("DELETE FROM failure WHERE last_date <= @since", { since: now() - MEMORY });
  db.put("failure", { subject, count, last_date: now() });
}

export function forgetFailures({ db }: Service, subject: string): void {
  db.run("DELETE FROM failure WHERE subject = @subject", { subject });
}

/**
 * Seconds until the next try: none for the first `free` failures, then half a minute that doubles with each
 * further one, up to the whole memory.
 */
export function secondsToWait(service: Service, subject: string, free: number): number {
  const { db, now } = service;
  const surplus = countFailures(service, subject) - free;
  if (surplus < 0) return 0;
  const lastDate = db.count("SELECT last_date FROM failure WHERE subject = @subject", { subject });
  return Math.max(0, Math.ceil(lastDate + Math.min(30 * 2 ** surplus, MEMORY) - now()));
}
