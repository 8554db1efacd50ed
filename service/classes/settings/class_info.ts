import type { ClassInfo } from "../../../src/core/records/class_info";
import type { ApiRequest } from "../../http/api";
import { invalidSession, NoAccess } from "../../http/errors";
import { findClassCode } from "../../people/class_codes";
import { presentClass } from "../../people/present_class";
import { requestedClass } from "../../people/requested_class";
import { seesClass } from "../../people/rights";

/** For everybody who belongs to the class. Its sign-up link goes from hand to hand, and tells outsiders no more than its name. */
export function classInfo({
  service,
  db,
  parameters,
  session,
}: ApiRequest): ClassInfo | Pick<ClassInfo, "class_id" | "name"> {
  const row = requestedClass({ db, parameters });
  const { class_id, class_name: name } = row;
  if (session && seesClass(db, session, class_id)) return presentClass(service, row, session);
  const signupToken = parameters.optionalText("class_signup_token");
  if (signupToken && findClassCode(service, signupToken, ["signup"])?.class_id === class_id)
    return { class_id, name };
  throw session ? new NoAccess() : invalidSession();
}
