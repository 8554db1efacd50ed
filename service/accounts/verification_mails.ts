import { hashToken } from "../secrets";
import type { Service } from "../service";
import { newMailedToken } from "./mailed_tokens";

/** The link of a mail that asks somebody to confirm their address. */
export function newVerificationLink(service: Service, personId: string): string {
  const token = newMailedToken(service, "verification", personId);
  service.db.put("verification_mail", {
    token_hash: hashToken(token),
    person_id: personId,
    send_date: service.now(),
  });
  return `${service.pageOrigin}/#/verify_email?verification_token=${token}`;
}

/** Keeps how far a mail has led its reader. Only the first time counts. */
export function noteVerification(
  { db, now }: Service,
  token: string,
  step: "click_date" | "complete_date",
): void {
  db.run(`UPDATE verification_mail SET ${step} = coalesce(${step}, @now) WHERE token_hash = @hash`, {
    now: now(),
    hash: hashToken(token),
  });
}

/** The link has done all it was for, and the address that it has confirmed still is. */
export function isVerificationDone({ db }: Service, token: string): boolean {
  return db.has(
    `SELECT 1 FROM verification_mail AS mail JOIN person USING (person_id)
     WHERE token_hash = @hash AND complete_date IS NOT NULL AND email_verified
     AND NOT EXISTS (SELECT 1 FROM verification_mail WHERE person_id = mail.person_id AND send_date > mail.send_date)`,
    { hash: hashToken(token) },
  );
}
