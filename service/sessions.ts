import { createHash, randomBytes } from "node:crypto";
import type { Session } from "./rights";
import type { Service } from "./service";

interface SessionRow {
  session_id: string;
  person_id: string | null;
  class_id: string | null;
  is_lti: number;
}

interface NewSession {
  personId?: string;
  classId?: string;
  isLti?: boolean;
  userAgent?: string;
}

/** Only a hash is stored, so a stolen database signs nobody in. */
function hash(token: string): string {
  return createHash("sha256").update(token).digest("hex");
}

export function startSession(
  { db, now }: Service,
  { personId, classId, isLti, userAgent }: NewSession,
): string {
  const token = randomBytes(32).toString("base64url");
  db.put("session", {
    session_id: randomBytes(12).toString("hex"),
    token_hash: hash(token),
    person_id: personId,
    class_id: classId,
    is_lti: isLti ?? false,
    user_agent: userAgent,
    create_date: now(),
    last_used: now(),
  });
  return token;
}

export function findSession({ db }: Service, token: string): Session | null {
  const row = db.get<SessionRow>("SELECT * FROM session WHERE token_hash = @hash", { hash: hash(token) });
  if (!row) return null;
  const common = { sessionId: row.session_id, isLti: Boolean(row.is_lti) };
  return row.person_id
    ? { kind: "person", personId: row.person_id, ...common }
    : { kind: "class", classId: row.class_id!, ...common };
}

export function endSession({ db }: Service, sessionId: string): void {
  db.run("DELETE FROM session WHERE session_id = @sessionId", { sessionId });
}
