import { changePersonSettings, personSettings } from "../people/person_settings";
import { setFeatureFlag } from "../core/feature_flags";
import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";
import { personRow } from "../people/rows";
import type { Service } from "../service";

/** After each assignment teachers may tell their colleagues of the activity. */
const OFFER = "share-activity-with-other-teachers";
const PATIENCE = 3;
const PAUSE = 30 * 24 * 3600;

/** Whoever doesn't want to, time after time, isn't asked for a while. */
export function countDeclined({ service, db, parameters, session }: ApiRequest<PersonSession>): void {
  const { personId } = session;
  // The other ways to the list are those of people who look for it.
  if (parameters.optionalText("cta") !== "kva1") return;
  const declined_invites = declinedInvites(service, personId) + 1;
  changePersonSettings(db, personId, { declined_invites });
  if (declined_invites >= PATIENCE)
    setFeatureFlag(service, OFFER, false, { scope_id: personId, end_date: service.now() + PAUSE });
}

export function declinedInvites({ db }: Service, personId: string): number {
  return personSettings(personRow(db, personId)!).declined_invites ?? 0;
}

/** Until when somebody isn't asked. */
export function invitePauseOf({ db, now }: Service, personId: string): number | undefined {
  return db.get<{ end_date: number }>(
    "SELECT end_date FROM feature_flag WHERE flag = @OFFER AND scope_id = @personId AND end_date > @now",
    { OFFER, personId, now: now() },
  )?.end_date;
}

export function endInvitePause({ db }: Service, personId: string): void {
  changePersonSettings(db, personId, { declined_invites: 0 });
  db.run("DELETE FROM feature_flag WHERE flag = @OFFER AND scope_id = @personId AND end_date IS NOT NULL", {
    OFFER,
    personId,
  });
}
