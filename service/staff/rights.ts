import { featureFlags } from "../core/feature_flags";
import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { ServiceError } from "../http/errors";
import { rolesOf } from "../school/presenters";
import { hasRightsOf, isStaff } from "../school/rights";
import type { Service } from "../service";

export type StaffRequest = ApiRequest<PersonSession>;

/** Whoever isn't of Kivora's staff gets nothing from the address. */
export const forStaff =
  <Reply>(handler: (request: StaffRequest) => Reply) =>
  (request: StaffRequest): Reply => {
    allow(isStaff(request.db, request.session.personId));
    return handler(request);
  };

type SupportFlag = `support-${"change-email" | "delete-user" | "mark-email-valid" | "switch-account-type"}`;

/** Support needs no staff rights, but a flag for its pages, and one more for each deed. */
export const forSupport =
  <Reply>(handler: (request: StaffRequest) => Reply, ...flags: SupportFlag[]) =>
  (request: StaffRequest): Reply => {
    const values = featureFlags(request.service, request.session.personId);
    allow(["view-support-dashboard", ...flags].every((flag) => values[flag] === true));
    return handler(request);
  };

/** Before somebody gets a way into the account of another, who may have more rights than they. */
export function refuseToHandOver({ db, session }: StaffRequest, personId: string): void {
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

export function isStaffAddress(
  { settings: { staffDomain = "kivora.test" } }: Service,
  email: string,
): boolean {
  return email.toLowerCase().endsWith(`@${staffDomain.toLowerCase()}`);
}
