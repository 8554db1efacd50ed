import { ServiceError } from "../../../http/errors";
import { publishUnread } from "../../../messaging/unread";
import { noteDeed } from "../../../core/deeds";
import { findPerson } from "../../people/user_record";
import type { StaffRequest } from "../../rights";

/** Counts anew what somebody has not read, and tells their open pages. */
export function recountMessages(request: StaffRequest): void {
  const { service, db, parameters } = request;
  const typed = parameters.text("email").trim();
  const row = findPerson(db, typed);
  if (!row) throw new ServiceError(404, "Nobody was found.", `Kivora knows no account by "${typed}".`);
  publishUnread(service, row.person_id);
  noteDeed(request, row.person_id, "had their unread messages counted anew");
}
