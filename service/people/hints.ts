import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import type { Actor } from "../rights";

export function seenHints(db: Database, personId: string): string[] {
  return db.column("SELECT hint FROM seen_hint WHERE person_id = @personId ORDER BY hint", {
    personId,
  });
}

export function addSeenHint({ db, parameters, session }: ApiRequest<Actor>): { nux_flags: string[] } {
  db.put("seen_hint", { person_id: session.personId, hint: parameters.text("seen_feature").slice(0, 100) });
  return { nux_flags: seenHints(db, session.personId) };
}
