import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import type { PersonSession } from "../rights";
import { rolesOf } from "./roles";
import { hasRightsOf } from "./rights";

/** Before somebody gets a way into the account of another, who may have more rights than they. */
export function refuseToHandOver({ db, session }: ApiRequest<PersonSession>, personId: string): void {
  if (hasRightsOf(db, session.personId, personId)) return;
  if (rolesOf(db, personId).some((role) => role === "admin" || role === "support")) {
    throw new ServiceError(
      403,
      "This account belongs to Kivora's staff.",
      "Please ask somebody who manages the staff's accounts.",
    );
  }
  throw new ServiceError(403, "This person administers a school.", "Please ask Kivora's staff to do this.");
}
