/*
 * Shows a class to its members or to holders of its sign-up link, and creates folders in a class.
 * Both functions look up the class first and refuse by throwing, so nothing is presented or stored
 * for a caller who fails the checks.
 */
import type { ClassFolder, ClassInfo } from "../../src/core/records/school";
import type { ApiRequest } from "../http/api";
import { invalidSession } from "../http/errors";
import { newId } from "../ids";
import { allow, type PersonSession } from "../rights";
import { findClassCode } from "../school/class_codes";
import { presentClass } from "../school/present_class";
import { managedClass, requestedClass } from "../school/requested_class";
import { seesClass } from "../school/rights";

/** For everybody who belongs to the class, and for outsiders who hold its sign-up link. */
export function classInfo({ service, db, parameters, session }: ApiRequest): ClassInfo {
  const row = requestedClass({ db, parameters });
  const signupToken = parameters.optionalText("class_signup_token");
  // The token must belong to the class that was asked for: a valid sign-up code of another class
  // yields a different class_id and counts as no invitation. An unknown code yields undefined,
  // which equals no class_id either.
  const isInvited =
    signupToken !== undefined && findClassCode(service, signupToken, ["signup"])?.class_id === row.class_id;
  if (!isInvited) {
    if (!session) throw invalidSession();
    allow(seesClass(db, session, row.class_id));
  }
  return presentClass(service, row, session);
}

export function addFolder({ db, service, parameters, session }: ApiRequest<PersonSession>): {
  tag: ClassFolder;
} {
  const { class_id } = managedClass({ db, parameters, session });
  const tag = {
    tag_id: newId("tag"),
    tag_name: parameters.text("tag_name").slice(0, 200),
    tag_color: (parameters.optionalText("tag_color_value") ?? "#396FBF").slice(0, 40),
  };
  db.put("class_tag", { ...tag, class_id, create_date: service.now() });
  // A new folder holds nothing yet, so the count is a fixed 0 in the reply and isn't stored.
  return { tag: { ...tag, count: 0 } };
}
