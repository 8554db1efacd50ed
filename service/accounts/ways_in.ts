import type { Service } from "../service";
import { belongsToSchool } from "../people/listed_teachers";
import { schoolsOfStudent } from "../people/rights";
import { personByEmail } from "../people/rows";
import { isUntouchedStudent } from "../people/untouched_account";
import { endSessionsOf } from "../sessions";
import { leaveGoogle, rememberGoogle, usesGoogle } from "./google_account";
import { endMailedTokens } from "./mailed_tokens";

interface Replaced {
  /** Null where the account loses its address. */
  email?: string | null;
  passwordHash?: string | null;
  /** By a teacher or school, who know it then. Otherwise the owner has chosen it. */
  isGiven?: boolean;
  /** In which the owner replaces their own. */
  keptSessionId?: string;
}

/**
 * The one way to replace somebody's address or password. Whatever let others in together with the former one ends with it.
 * Codes for home stay: they come from those who look after the student, and have a reset of their own.
 */
export function replaceWaysIn(
  service: Service,
  personId: string,
  { email, passwordHash, isGiven, keptSessionId }: Replaced,
): void {
  const { db } = service;
  db.transaction(() => {
    if (email !== undefined) {
      rememberGoogle(db, personId);
      // The Google account of the former address would still let its owner in. Who has no password comes with another.
      leaveGoogle(db, personId, usesGoogle(db, personId) && Boolean(email));
      db.change("person", { person_id: personId, email, email_verified: false });
      // A mailed link would confirm the new address, or open the account to readers of the old one.
      endMailedTokens(service, personId);
    }
    if (passwordHash !== undefined) {
      db.change("person", { person_id: personId, password_hash: passwordHash });
      endMailedTokens(service, personId, "password", "activation");
    }
    if (isGiven) {
      // Whoever has the address isn't the only one with a way in any more. A lock that a classmate has put on goes.
      db.change("person", { person_id: personId, email_verified: false });
      db.remove("two_factor", { person_id: personId });
    }
    db.remove("lms_user", { person_id: personId });
    endSessionsOf(service, personId, keptSessionId);
  });
}

/**
 * Before somebody gets the address from their teacher or school. They may have come with Google earlier, or while it was
 * mistyped: that account holds the address, and nothing else.
 */
export function freeAddress(service: Service, email: string | undefined): void {
  const holder = personByEmail(service.db, email);
  if (holder && isUntouchedStudent(service.db, holder.person_id)) {
    replaceWaysIn(service, holder.person_id, { email: null });
  }
}

/**
 * Before a teacher replaces a student's address or password. A school that has the student in its archive gives them back
 * what others have replaced, and nobody undoes what the school has.
 */
export function keepForSchool({ db }: Service, teacherId: string, studentId: string): void {
  // Whom a colleague has let into a class may have a club of their own, too.
  if (schoolsOfStudent(db, studentId).some((orgId) => belongsToSchool(db, teacherId, orgId))) {
    db.remove("former_way_in", { person_id: studentId });
    return;
  }
  db.run(
    `INSERT INTO former_way_in SELECT person_id, email, password_hash FROM person
     WHERE person_id = @studentId AND EXISTS (
       SELECT 1 FROM home_school WHERE home_school.person_id = @studentId AND archive_date IS NOT NULL)
     ON CONFLICT DO NOTHING`,
    { studentId },
  );
}

/** The owner of its address comes to an account that somebody else may have made: all that was there ends. */
export function endWaysIn(service: Service, personId: string): void {
  const { db } = service;
  db.transaction(() => {
    leaveGoogle(db, personId, false);
    db.remove("two_factor", { person_id: personId });
    replaceWaysIn(service, personId, { passwordHash: null });
  });
}
