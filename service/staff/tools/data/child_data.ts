/*
 * Fetches the archive of a child's journal for staff on behalf of a parent. The typed parameters
 * are looked up first and then checked as a chain: the parent exists, the child is theirs, the
 * child is in the class, and the class is open to families. The scope is worked out as the parent,
 * while the archive is asked for under the staff request itself.
 */
import type { ChildData } from "../../../../src/core/records/staff_data";
import { noteDeed } from "../../../core/deeds";
import { gone, overtaken } from "../../../http/errors";
import { Parameters } from "../../../http/parameters";
import { archiveOf } from "../../../journal/exports";
import { familyScope } from "../../../journal/scopes";
import { isOpenToFamilies } from "../../../people/families/access";
import { classRow, personRow } from "../../../people/rows";
import { isFamilyOf, isStudentOf } from "../../../people/rights";
import { findPerson } from "../../people/found_person";
import type { StaffRequest } from "../../rights";

/** A child's journal as the parent sees it, for parents who can't get at it themselves. */
export async function childData(request: StaffRequest): Promise<ChildData> {
  const { db, parameters, session } = request;
  const parent = findPerson(db, parameters.text("parent_id_or_email").trim());
  const child = personRow(db, parameters.text("child_id").trim());
  const classOfChild = classRow(db, parameters.text("class_id").trim());
  if (!parent) throw gone("There is no such parent.");
  // An unknown child and a child of somebody else get the same answer.
  if (!child || !isFamilyOf(db, parent.person_id, child.person_id)) {
    throw gone("This parent has no such child.");
  }
  if (!classOfChild || !isStudentOf(db, child.person_id, classOfChild.class_id)) {
    throw gone("This child isn't in such a class.");
  }
  const { class_id, class_name } = classOfChild;
  if (!isOpenToFamilies(db, class_id)) {
    throw overtaken("This class isn't open to families.", "Its teachers decide about that.");
  }
  // The session carries the parent's id, and the parameters are empty so that nothing typed into
  // this tool reaches familyScope.
  const asParent = {
    db,
    parameters: new Parameters([]),
    session: { ...session, personId: parent.person_id },
  };
  const scope = familyScope(asParent, child.person_id, class_id);
  const title = `${child.display_name} - ${class_name}`;
  const { download_url } = await archiveOf(request, scope, title);
  // Without a link nothing has been handed out, so no deed is noted.
  if (download_url) {
    noteDeed(request, child.person_id, `journal of ${class_id} downloaded for ${parent.person_id}`);
  }
  return { redirect_url: download_url ?? undefined };
}
