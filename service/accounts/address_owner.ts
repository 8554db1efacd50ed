import { deleteCookie, getCookie, setCookie } from "hono/cookie";
import { DAY } from "../days";
import type { ApiRequest } from "../http/api";
import { personRow } from "../people/rows";
import type { Service } from "../service";
import { endWaysIn } from "./ways_in";

/**
 * Anybody can type an address that isn't theirs when they make an account. So a mailed link alone says only that its
 * reader has the address; whose the account is shows together with its session or password.
 */

const READ_MAIL_COOKIE = "readMail";

/** The mail's link was opened. Where nobody is signed in, the browser keeps that until its next sign-in. */
export function noteReadMail({ service, session, context }: ApiRequest, personId: string): void {
  if (session?.kind === "person" && session.personId === personId) {
    confirmAddress(service, personId);
    return;
  }
  const { email } = personRow(service.db, personId)!;
  const proof = service.secrets.seal(JSON.stringify([personId, email]));
  setCookie(context, READ_MAIL_COOKIE, proof, {
    path: "/api/auth/",
    httpOnly: true,
    sameSite: "Strict",
    maxAge: DAY,
  });
}

/** After a password was right: did this browser open the mail to the account's address? */
export function confirmReadMail({ service, context }: ApiRequest, personId: string): void {
  const proof = getCookie(context, READ_MAIL_COOKIE);
  const { email } = personRow(service.db, personId)!;
  if (!proof || service.secrets.unseal(proof) !== JSON.stringify([personId, email])) return;
  confirmAddress(service, personId);
  deleteCookie(context, READ_MAIL_COOKIE, { path: "/api/auth/" });
}

function confirmAddress({ db }: Service, personId: string): boolean {
  return (
    db.run("UPDATE person SET email_verified = 1 WHERE person_id = @personId AND NOT email_verified", {
      personId,
    }) > 0
  );
}

/**
 * The owner of the address has come without the account's password. If nobody had confirmed the address before, the
 * account may be a stranger's: all ways in that were there end here.
 */
export function claimAccount(service: Service, personId: string): void {
  service.db.transaction(() => {
    if (confirmAddress(service, personId)) endWaysIn(service, personId);
  });
}
