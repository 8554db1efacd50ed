import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";
import { noteFailure, refuseHastyGuess } from "../slow_down";

const FREE_GUESSES = 10;

/** The person types the code that their television shows, and it becomes theirs. */
export function linkTelevision({ service, db, parameters, session }: ApiRequest<PersonSession>): {
  is_valid: boolean;
} {
  const subject = `television codes from ${session.personId}`;
  refuseHastyGuess(service, subject, FREE_GUESSES);
  const changed = db.run(
    `UPDATE outside_code SET account = @personId
     WHERE provider = 'television' AND code = @code AND account IS NULL AND expire_date > @now`,
    { personId: session.personId, code: parameters.text("code").trim().toUpperCase(), now: service.now() },
  );
  if (!changed) noteFailure(service, subject);
  return { is_valid: changed > 0 };
}
