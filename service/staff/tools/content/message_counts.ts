import { publishUnread } from "../../../messaging/unread";
import { noteDeed } from "../../../core/deeds";
import { foundPerson } from "../../people/found_person";
import type { StaffRequest } from "../../rights";

/** Counts anew what somebody has not read, and tells their open pages. */
export function recountMessages(request: StaffRequest): void {
  const { person_id } = foundPerson(request, "email");
  publishUnread(request.service, person_id);
  noteDeed(request, person_id, "had their unread messages counted anew");
}
