import { featureFlags } from "../core/feature_flags";
import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { isStaff } from "../people/rights";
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
    allow((["view-support-dashboard", ...flags] as const).every((flag) => values[flag] === true));
    return handler(request);
  };

export function isStaffAddress(
  { settings: { staffDomain = "kivora.test" } }: Service,
  email: string,
): boolean {
  return email.toLowerCase().endsWith(`@${staffDomain.toLowerCase()}`);
}
