import type { ClassInfo } from "../../../src/core/records/class_info";
import type { ApiRequest } from "../../http/api";
import { invalidSession } from "../../http/errors";
import { allow } from "../../rights";
import { findClassCode } from "../../people/class_codes";
import { presentClass } from "../../people/present_class";
import { requestedClass } from "../../people/requested_class";
import { seesClass } from "../../people/rights";

/** For everybody who belongs to the class, and for outsiders who hold its sign-up link. */
export function classInfo({ service, db, parameters, session }: ApiRequest): ClassInfo {
  const row = requestedClass({ db, parameters });
  const signupToken = parameters.optionalText("class_signup_token");
  const isInvited =
    signupToken !== undefined && findClassCode(service, signupToken, ["signup"])?.class_id === row.class_id;
  if (!isInvited) {
    if (!session) throw invalidSession();
    allow(seesClass(db, session, row.class_id));
  }
  return presentClass(service, row, session);
}
