import { SIGN_IN_ERRORS } from "../src/core/records/sign_in";
import { ServiceError } from "./http/errors";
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

export function noteFailure({ db, now }: Service, subject: string): void {
  db.transaction(() => {
    db.run("DELETE FROM failure WHERE last_date <= @since", { since: now() - MEMORY });
    db.run(
      `INSERT INTO failure (subject, count, last_date) VALUES (@subject, 1, @now)
       ON CONFLICT (subject) DO UPDATE SET count = count + 1, last_date = @now`,
      { subject, now: now() },
    );
  });
}

export function forgetFailures({ db }: Service, subject: string): void {
  db.remove("failure", { subject });
}

/** What somebody could find out by trying again and again. */
export interface Guarded {
  /** Under which wrong guesses are counted: who guesses, and at what. */
  subject: string;
  /** Wrong guesses after which one has to wait. */
  free: number;
  /** What is kept safe, as people read it. */
  what?: string;
  /** Any of many codes is right. One's own gives no further guesses at those of others. */
  isOneOfMany?: boolean;
}

/** One guess, which is right when `find` finds something. */
export function guess<Found>(service: Service, guarded: Guarded, find: () => Found): Found {
  refuseHastyGuess(service, guarded);
  const found = find();
  if (!found) noteFailure(service, guarded.subject);
  else if (!guarded.isOneOfMany) forgetFailures(service, guarded.subject);
  return found;
}

/** After the free guesses there is half a minute to wait, which doubles with each further one. */
export function refuseHastyGuess(service: Service, { subject, free, what = "your account" }: Guarded): void {
  const { db, now } = service;
  const surplus = countFailures(service, subject) - free;
  if (surplus < 0) return;
  const lastDate = db.count("SELECT last_date FROM failure WHERE subject = @subject", { subject });
  const seconds = lastDate + Math.min(30 * 2 ** surplus, MEMORY) - now();
  if (seconds <= 0) return;
  const wait = seconds <= 60 ? "a minute" : `${Math.ceil(seconds / 60)} minutes`;
  throw new ServiceError(
    SIGN_IN_ERRORS.tooManyAttempts,
    "Too many attempts",
    `To keep ${what} safe, please wait ${wait} and try again.`,
  );
}
