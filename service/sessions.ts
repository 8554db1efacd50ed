import { randomBytes } from "node:crypto";
import type { Values } from "./database/database";
import type { Tables } from "./database/tables";
import { DAY } from "./days";
import type { Session } from "./rights";
import { isStillGiven, openHomeCode } from "./people/given";
import { isStudentOf } from "./people/rights";
import { hashToken } from "./secrets";
import type { Service } from "./service";

type SessionRow = Tables["session"];

interface NewSession {
  personId?: string;
  classId?: string;
  /** Its hash, for a student who came by one. */
  homeCode?: string | null;
  /** Who gave the code by which the device of a class came. */
  giverId?: string | null;
  method: string;
  isLti?: boolean;
  device?: Device;
}

/** What the owner sees of a session in the list of their devices. */
export interface Device {
  userAgent?: string;
  address?: string;
}

/** Told over `service.events` when a session ends, with its id. */
export const SESSION_ENDED = "sessionEnded";

const MOST_ADDRESSES = 5;
/** Seconds between two notes that a session is in use. */
const USE_NOTED_EVERY = 60;

export function startSession(
  service: Service,
  { personId, classId, homeCode, giverId, method, isLti, device }: NewSession,
): string {
  const { db, now } = service;
  const token = randomBytes(32).toString("base64url");
  // The date names the session in the list of a person's devices, so no two are alike.
  const latest = db.count("SELECT max(create_date) FROM session WHERE person_id = @personId", { personId });
  db.put("session", {
    session_id: randomBytes(12).toString("hex"),
    token_hash: hashToken(token),
    person_id: personId,
    class_id: classId,
    home_code: homeCode,
    giver_id: giverId,
    method,
    is_lti: isLti ?? false,
    user_agent: device?.userAgent?.slice(0, 500),
    ip_addresses: JSON.stringify(device?.address ? [device.address] : []),
    create_date: Math.max(now(), latest + 0.001),
    last_used: now(),
  });
  if (personId) notePresence(service, personId);
  return token;
}

function notePresence({ db, now }: Service, person_id: string): void {
  db.put("presence", { person_id, day: Math.floor(now() / DAY), last_date: now() });
}

export function findSession(service: Service, token: string, address?: string): Session | null {
  const row = heldSession(service, token);
  if (!row) return null;
  noteUse(service, row, address);
  // A learning platform goes on opening what a code for home has opened there once.
  const method = row.home_code ? "home_learning" : row.method;
  const common = { sessionId: row.session_id, isLti: Boolean(row.is_lti), method, address };
  return row.person_id
    ? { kind: "person", personId: row.person_id, ...common }
    : { kind: "class", classId: row.class_id!, ...common };
}

/** For an open page that hears of something, which is no use of it. */
export function isStillOpen(service: Service, token: string): boolean {
  return heldSession(service, token) !== undefined;
}

function heldSession({ db }: Service, token: string): SessionRow | undefined {
  const row = db.get<SessionRow>(
    `SELECT * FROM session WHERE token_hash = @hash AND ${isStillGiven("session")}`,
    { hash: hashToken(token) },
  );
  return row?.home_code && !openHomeCode(db, row.home_code) ? undefined : row;
}

function noteUse(service: Service, row: SessionRow, address?: string): void {
  const { db, now } = service;
  const addresses = JSON.parse(row.ip_addresses) as string[];
  const isNewAddress = address !== undefined && !addresses.includes(address);
  if (now() - row.last_used <= USE_NOTED_EVERY && !isNewAddress) return;
  try {
    db.change("session", {
      session_id: row.session_id,
      last_used: now(),
      ip_addresses: JSON.stringify(
        [...new Set(address ? [address, ...addresses] : addresses)].slice(0, MOST_ADDRESSES),
      ),
    });
    if (row.person_id) notePresence(service, row.person_id);
  } catch (error) {
    // On a full disk people can at least go on reading.
    console.error("The use of a session could not be noted:", error);
  }
}

/** The device of a class acts for one of its students; anybody else's id changes nothing. */
export function actFor({ db }: Service, session: Session | null, studentId?: string): Session | null {
  return session?.kind === "class" && isStudentOf(db, studentId, session.classId)
    ? { ...session, personId: studentId }
    : session;
}

/** All at once, as a school may end a hundred classes with their devices. The condition is the code's own words. */
export function endSessions({ db, events }: Service, condition: string, values: Values): void {
  const ended = db.column(`DELETE FROM session WHERE ${condition} RETURNING session_id`, values);
  for (const sessionId of ended) events.emit(SESSION_ENDED, sessionId);
}

export function endSession(service: Service, sessionId: string): void {
  endSessions(service, "session_id = @sessionId", { sessionId });
}

/** After a new password, or at the owner's wish, every other device has to sign in again. */
export function endSessionsOf(service: Service, personId: string, exceptSessionId = ""): void {
  endSessions(service, "person_id = @personId AND session_id != @exceptSessionId", {
    personId,
    exceptSessionId,
  });
}
