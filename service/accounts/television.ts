/*
 * Gives the waiting code of a television to the signed-in person, whose attempts all run through
 * guess under one subject.
 */
import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";
import { guess } from "../slow_down";

const FREE_GUESSES = 10;

/** The person types the code that their television shows, and it becomes theirs. */
export function linkTelevision({ service, db, parameters, session }: ApiRequest<PersonSession>): {
  is_valid: boolean;
} {
  const subject = `television codes from ${session.personId}`;
  // The number of rows changed. A code that is unknown, expired or already somebody's changes
  // none, so is_valid is false.
  const changed = guess(service, { subject, free: FREE_GUESSES, isOneOfMany: true }, () =>
    db.run(
      `UPDATE outside_code SET account = @personId
       WHERE provider = 'television' AND code = @code AND account IS NULL AND expire_date > @now`,
      { personId: session.personId, code: parameters.text("code").trim().toUpperCase(), now: service.now() },
    ),
  );
  return { is_valid: changed > 0 };
}
