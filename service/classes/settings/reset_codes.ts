import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { managedClass } from "../../people/requested_class";
import { signOutStudents } from "./sign_out_students";

/**
 * After a code of the class has come into wrong hands: all but those for learning at home, which are reset by
 * themselves. Families who are connected stay.
 */
export function resetCodes(request: ApiRequest<PersonSession>): void {
  const { service, db } = request;
  const { class_id } = managedClass(request);
  db.transaction(() => {
    db.remove("class_code", { class_id });
    signOutStudents(service, class_id);
  });
}
