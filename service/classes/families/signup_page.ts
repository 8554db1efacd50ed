import type { ParentClassInfo } from "../../../src/core/records/family";
import { deviceOf, type ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { familySignupUrl, findClassCode } from "../../people/class_codes";
import { publicChildNames } from "../../people/families/child_names";
import { presentClassSummary, presentStudents } from "../../people/present_class";
import { isHomeClass } from "../../people/rights";
import { classRow } from "../../people/rows";
import { guess } from "../../slow_down";

/** Wrong codes from one address after which one has to wait. */
const FREE_CODES = 20;

/** What the class's sign-up link shows to families who choose their child. */
export function signupClass({ service, db, parameters }: ApiRequest): ParentClassInfo {
  const class_id = parameters.text("class_id");
  if (findClassCode(service, parameters.text("class_signup_token"), ["signup"])?.class_id !== class_id) {
    throw gone("This link has ended.", "Please ask the teacher for a new one.");
  }
  const row = classRow(db, class_id)!;
  const names = publicChildNames(db, class_id);
  return {
    class_id,
    class_name: row.class_name,
    students: presentStudents(service, class_id, false)
      .filter(({ is_sample_student }) => !is_sample_student)
      .map(({ person_id }) => ({
        student_id: person_id,
        name: names.get(person_id)!,
        // Those are asked who look after them. Who that is, is nobody's business here.
        ...(!isHomeClass(db, class_id, person_id) && { asks_others: true }),
      })),
    teacher_names: presentClassSummary(service, row).teachers!.objects.map(
      ({ display_name }) => display_name ?? "",
    ),
  };
}

/** What stands on paper leads to the same page, which itself tells of a code that has ended. */
export function openTypedSignup({ service, context }: ApiRequest): Response {
  const typed = (context.req.param("code") ?? "").toUpperCase();
  const subject = `family codes from ${deviceOf(context).address}`;
  const guarded = { subject, free: FREE_CODES, what: "our classes", isOneOfMany: true };
  const code = guess(service, guarded, () => findClassCode(service, typed, ["paper"]));
  const nowhere = `${service.pageOrigin}/#/class/-/add_parent/-`;
  return context.redirect(code ? familySignupUrl(service, code.class_id) : nowhere);
}
