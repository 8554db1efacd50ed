import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { isStaff } from "../school/rights";

export type StaffRequest = ApiRequest<PersonSession>;

/** Whoever isn't of Kivora's staff gets nothing from the address. */
export const forStaff =
  <Reply>(handler: (request: StaffRequest) => Reply) =>
  (request: StaffRequest): Reply => {
    allow(isStaff(request.db, request.session.personId));
    return handler(request);
  };
