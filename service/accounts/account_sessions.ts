/*
 * Lists where a person is signed in and ends one of those sessions or all but the current one. The
 * list gives out no session id. Its `create_date` names a session instead, and ending one pairs
 * that value with the caller's own id, so it reaches nobody else's.
 */
import type { AccountSession } from "../../src/core/records/sign_in";
import type { Tables } from "../database/tables";
import { list } from "../http/record_list";
import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";
import { endSessions, endSessionsOf } from "../sessions";

type SessionRow = Tables["session"];

export function accountSessions({ db, session }: ApiRequest<PersonSession>) {
  const sessions = db
    .all<SessionRow>("SELECT * FROM session WHERE person_id = @personId", { personId: session.personId })
    .map((row): AccountSession => ({
      create_date: row.create_date,
      version: row.last_used,
      is_current_session: row.session_id === session.sessionId,
      user_agent: row.user_agent ?? "",
      ip_addresses: JSON.parse(row.ip_addresses) as string[],
    }));
  // An address used in two sessions stands here twice but becomes one key of the object below.
  const addresses = sessions.flatMap(({ ip_addresses }) => ip_addresses);
  // A service on one's own machine can't tell the country of an address.
  return {
    sessions: list(sessions),
    ip_to_country: Object.fromEntries(addresses.map((address) => [address, null])),
  };
}

export function endOneSession({ service, parameters, session }: ApiRequest<PersonSession>): void {
  endSessions(service, "person_id = @personId AND create_date = @createDate", {
    personId: session.personId,
    createDate: parameters.number("create_date"),
  });
}

export function endOtherSessions({ service, session }: ApiRequest<PersonSession>): void {
  // The last argument is the session that stays.
  endSessionsOf(service, session.personId, session.sessionId);
}
