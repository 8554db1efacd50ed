import { randomBytes } from "node:crypto";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { hashToken } from "../secrets";
import type { Service } from "../service";
import type { managesClass } from "./rights";
import { personRow } from "./rows";

/** Where they invite to. */
const PLACES = { coteacher_invite: "class_id", admin_invite: "org_id" } as const;

/** Since when somebody is there. */
const COMINGS = {
  coteacher_invite: "class_member WHERE class_id = @placeId",
  admin_invite: "person_role WHERE scope_id = @placeId AND role = 'org_admin'",
};

type InviteTable = keyof typeof PLACES;

interface NewInvite {
  placeId: string;
  inviterId: string;
  /** Whom it is for, as far as that is known. */
  email?: string;
  isMailed: boolean;
  /** In seconds. */
  lives: number;
}

interface FoundInvite<Table extends InviteTable> {
  invite: Tables[Table];
  /** Unless their account is gone. */
  inviter?: { display_name: string };
  /** For whoever asks. */
  isMeant: boolean;
}

/** Answers the secret part of its link, by which somebody may teach a class or administer a school. */
export function newColleagueInvite({ db, now }: Service, table: InviteTable, invite: NewInvite): string {
  const token = randomBytes(24).toString("hex");
  db.run(`DELETE FROM ${table} WHERE expire_date < @now`, { now: now() });
  db.run(
    `INSERT INTO ${table} (token_hash, ${PLACES[table]}, inviter_id, email, is_mailed, create_date, expire_date)
     VALUES (@hash, @placeId, @inviterId, @email, @isMailed, @now, @now + @lives)`,
    { email: null, ...invite, hash: hashToken(token), now: now() },
  );
  return token;
}

/**
 * What the link of a request still opens. Anybody may have a copied one, so it ends with its inviter's place, and once
 * somebody is taken out. A mailed one outlasts both, but from then on only for the account with its address.
 */
export function findColleagueInvite<Table extends InviteTable>(
  { service, db, parameters, session }: ApiRequest,
  table: Table,
  manages: typeof managesClass,
): FoundInvite<Table> | undefined {
  const place = PLACES[table];
  const placeId = parameters.text(`invite_to_${place}`);
  const invite = db.get<Tables[Table]>(
    `SELECT * FROM ${table} WHERE token_hash = @hash AND ${place} = @placeId AND expire_date > @now`,
    { hash: hashToken(parameters.text("token")), placeId, now: service.now() },
  );
  if (!invite) return undefined;
  const removed = db.column(
    "SELECT person_id FROM removed_colleague WHERE place_id = @placeId AND remove_date >= @since",
    { placeId, since: invite.create_date },
  );
  const inviter = personRow(db, invite.inviter_id ?? "");
  const reader = session?.kind === "person" ? personRow(db, session.personId) : undefined;
  if (reader && removed.includes(reader.person_id)) return undefined;
  const isAsGiven = !removed.length && manages(db, inviter?.person_id, placeId);
  if (!isAsGiven && !invite.is_mailed) return undefined;
  const isTheirs = !reader || reader.email?.toLowerCase() === invite.email?.toLowerCase();
  return {
    invite,
    inviter: inviter && { display_name: inviter.display_name },
    isMeant: isTheirs || (isAsGiven && table === "coteacher_invite"),
  };
}

/**
 * Whoever is taken out by others comes back by a new invitation only. They may hold any that was copied, and another one that
 * was sent before they came.
 */
export function endInvitesOf(
  { db, now }: Service,
  table: InviteTable,
  placeId: string,
  personId: string,
): void {
  db.run(
    `DELETE FROM ${table} WHERE ${PLACES[table]} = @placeId AND (
       NOT is_mailed OR inviter_id = @personId
       OR email = (SELECT email FROM person WHERE person_id = @personId)
       OR create_date < (SELECT join_date FROM ${COMINGS[table]} AND person_id = @personId))`,
    { placeId, personId },
  );
  db.put("removed_colleague", { place_id: placeId, person_id: personId, remove_date: now() });
}
