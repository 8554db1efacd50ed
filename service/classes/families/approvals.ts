/*
 * Lists the family members who wait to see a child's journal and carries out a teacher's answer. A
 * request is a family row with approved = 0: approving passes it to letIn, declining deletes it.
 * Rights are checked first, then whether the request still waits, then the token if there is one.
 * An answer that comes too late is no error but a reply with succeed false.
 */
import type {
  ParentDecisionReply,
  PendingParentApproval,
  PendingParentApprovals,
} from "../../../src/core/records/family";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { childName, childNames } from "../../people/families/child_names";
import { APPROVED, DECLINED, isJournalOpen, letIn, requestToken } from "../../people/families/requests";
import { presentClass } from "../../people/present_class";
import { list } from "../../http/record_list";
import { classRow, personRow } from "../../people/rows";
import { managedClass } from "../../people/requested_class";
import { allowManaging, managesClass } from "../../people/rights";
import { isSameText } from "../../secrets";

export function pendingRequests(request: ApiRequest<PersonSession>): PendingParentApprovals {
  const row = managedClass(request);
  return {
    pending_parent_approvals: list(waitingFamilies(request.db, row.class_id)),
    class: presentClass(request.service, row, request.session),
  };
}

/**
 * Goes through home_class, not through membership, so that a request shows up with the class that
 * answers for the child. The oldest come first.
 */
function waitingFamilies(db: Database, classId: string): PendingParentApproval[] {
  const rows = db.all<Record<"parent_id" | "display_name" | "email" | "child_id", string>>(
    `SELECT parent_id, display_name, email, child_id
     FROM home_class JOIN family ON child_id = home_class.person_id AND approved = 0
     JOIN person ON person.person_id = parent_id
     WHERE class_id = @classId
     ORDER BY family.create_date, display_name`,
    { classId },
  );
  // Made for the class as a whole, because how much of a name is needed depends on the other
  // children in it.
  const names = childNames(db, classId);
  return rows.map(({ parent_id, display_name, email, child_id }) => ({
    parent: { person_id: parent_id, display_name, email },
    student: { person_id: child_id, display_name: names.get(child_id)!.name },
  }));
}

/** Of two teachers who answer at once, the second hears what the first decided. */
export function decideRequest(request: ApiRequest<PersonSession>): ParentDecisionReply {
  const { service, db, parameters, session } = request;
  const [classId, parentId, studentId] = [
    ...[parameters.text("class_id"), parameters.text("parent_id"), parameters.text("student_id")],
  ];
  // Both checks are needed: the ids come separately, and managing the class says nothing yet about
  // the student.
  allow(managesClass(db, session.personId, classId));
  allowManaging(db, session.personId, studentId);
  const decision = parameters.number("approval_param");
  if (decision !== APPROVED && decision !== DECLINED) throw refused("Please approve or decline.");

  const pair = { parentId, studentId };
  const parent = personRow(db, parentId);
  const journal = `${childName(db, classId, studentId)}'s journal`;
  const link = db.get<{ approved: number }>(
    "SELECT approved FROM family WHERE parent_id = @parentId AND child_id = @studentId",
    pair,
  );
  // Reads the class only when called, so after a decision its count of waiting parents is already
  // the new one.
  const reply = (succeed: boolean, message: string): ParentDecisionReply => ({
    succeed,
    message,
    class: presentClass(service, classRow(db, classId)!, session),
  });
  if (!parent || !link) return reply(false, "This request has been declined or taken back.");
  const { display_name: name } = parent;
  // Nothing is changed here, not even by a decline: ending access that was granted is left to the
  // settings.
  if (link.approved) {
    const remedy =
      decision === DECLINED
        ? ` To end that, remove them under "Family Members" in the student's settings.`
        : "";
    return reply(false, `${name} can see ${journal} already.${remedy}`);
  }
  // Comes after the checks above, so an old mail still tells what was decided. Without a token the
  // rights alone count, as when deciding on the class page.
  const token = parameters.optionalText("token");
  if (token !== undefined && !isSameText(token, requestToken(service, { classId, ...pair }))) {
    throw gone("This link has ended.", "Please decide in the settings of your class.");
  }

  if (decision === DECLINED) {
    db.remove("family", { parent_id: pair.parentId, child_id: pair.studentId });
    return reply(true, `${name} was declined and can't see ${journal}.`);
  }
  letIn(service, { classId, ...pair });
  return reply(
    true,
    isJournalOpen(db, studentId)
      ? `${name} can now see ${journal}.`
      : `${name} sees ${journal} as soon as the class is open to families.`,
  );
}
