import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { administeredSchool } from "../people/administered_school";
import { personRow } from "../people/rows";
import { mailedTokenOwner, newMailedToken, useMailedToken } from "./mailed_tokens";

/**
 * Tables of a whole school whose lines let people in. They come by mail, as a link that makes the table when it is
 * opened: once, within a day, by the administrator who asked for it and is signed in.
 */
type Table = "home_codes" | "family_invites";

export function mailTable(
  request: ApiRequest<PersonSession>,
  table: Table,
  path: `/api/${string}`,
  { subject, text }: { subject: string; text: string },
): void {
  const { service, db, session } = request;
  const org_id = administeredSchool(request);
  const link = new URL(path, service.pageOrigin);
  const token = newMailedToken(service, table, session.personId);
  link.search = new URLSearchParams({ org_id, token }).toString();
  service.outbox.send({
    to: personRow(db, session.personId)!.email!,
    subject,
    text: `${text} It works once, for a day, while you are signed in.\nTreat these codes like passwords and store them securely.`,
    link: link.href,
  });
}

/** The school whose table the link opens, which has ended with that. */
export function useTableLink(request: ApiRequest<PersonSession>, table: Table): string {
  const { service, parameters, session } = request;
  const orgId = administeredSchool(request);
  const token = parameters.text("token");
  const owner = mailedTokenOwner(service, token, table);
  allow(owner === undefined || owner === session.personId);
  useMailedToken(service, token, table);
  return orgId;
}
