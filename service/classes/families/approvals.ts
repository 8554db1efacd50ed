import type {
  ParentDecisionReply,
  PendingParentApproval,
  PendingParentApprovals,
} from "../../../src/core/records/family";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { presentClass } from "../../school/present_class";
import { classRow, list, personRow } from "../../school/presenters";
import { managedClass } from "../../school/requested_class";
import { isStudentOf, managesClass } from "../../school/rights";
import { isSameText } from "../../secrets";
import type { Service } from "../../service";

/** A family member who waits to be let in. They do in every class of the child: any of its teachers may decide. */
interface FamilyRequest {
  classId: string;
  parentId: string;
  studentId: string;
}

const APPROVED = 1;
const DECLINED = 0;

export function askTeachers(service: Service, request: FamilyRequest): void {
  const { db, outbox, pageOrigin } = service;
  const { classId, parentId, studentId } = request;
  const [parent, student] = [personRow(db, parentId)!, personRow(db, studentId)!];
  const teachers = db.all<{ email: string }>(
    `SELECT email FROM class_teacher JOIN person USING (person_id)
     WHERE class_id = @classId AND email IS NOT NULL`,
    { classId },
  );
  const page = `${pageOrigin}/#/class/${classId}/approve_parent/${parentId}/${studentId}`;
  const token = tokenOf(service, request);
  for (const { email } of teachers) {
    outbox.send({
      to: email,
      subject: `${parent.display_name} wants to see ${student.display_name}'s journal`,
      text:
        `${parent.display_name} (${parent.email}) signed up as family in ${classRow(db, classId)!.class_name}. ` +
        `With the link below you let them in.\n\nYou don't know them? Decline: ${page}/${DECLINED}?token=${token}`,
      link: `${page}/${APPROVED}?token=${token}`,
    });
  }
}

/**
 * The proof that a link comes from such a mail. It acts without a question, so nobody else may be able to write one.
 * It holds for one request, and ends with the answer to it.
 */
function tokenOf({ db, secrets }: Service, { classId, parentId, studentId }: FamilyRequest): string {
  const { create_date } = db.get<{ create_date: number }>(
    "SELECT create_date FROM family WHERE parent_id = @parentId AND child_id = @studentId",
    { parentId, studentId },
  )!;
  return secrets.sign(["family request", classId, parentId, studentId, create_date].join(" "));
}

export function pendingRequests(request: ApiRequest<PersonSession>): PendingParentApprovals {
  const row = managedClass(request);
  return {
    pending_parent_approvals: list(waitingFamilies(request.db, row.class_id)),
    class: presentClass(request.service, row, request.session),
  };
}

function waitingFamilies(db: Database, classId: string): PendingParentApproval[] {
  const rows = db.all<Record<"parent_id" | "parent" | "email" | "child_id" | "child", string>>(
    `SELECT parent_id, parent.display_name AS parent, parent.email, child_id, child.display_name AS child
     FROM class_student JOIN family ON child_id = class_student.person_id AND approved = 0
     JOIN person AS parent ON parent.person_id = parent_id JOIN person AS child ON child.person_id = child_id
     WHERE class_id = @classId
     ORDER BY family.create_date, parent.display_name`,
    { classId },
  );
  return rows.map(({ parent_id, parent, email, child_id, child }) => ({
    parent: { person_id: parent_id, display_name: parent, email },
    student: { person_id: child_id, display_name: child },
  }));
}

/** Of two teachers who answer at once, the second hears what the first decided. */
export function decideRequest(request: ApiRequest<PersonSession>): ParentDecisionReply {
  const { service, db, parameters, session } = request;
  const [classId, parentId, studentId] = [
    ...[parameters.text("class_id"), parameters.text("parent_id"), parameters.text("student_id")],
  ];
  allow(managesClass(db, session.personId, classId) && isStudentOf(db, studentId, classId));
  const decision = parameters.number("approval_param");
  if (decision !== APPROVED && decision !== DECLINED)
    throw new ServiceError(400, "Please approve or decline.");

  const pair = { parentId, studentId };
  const parent = personRow(db, parentId);
  const journal = `${personRow(db, studentId)!.display_name}'s journal`;
  const link = db.get<{ approved: number }>(
    "SELECT approved FROM family WHERE parent_id = @parentId AND child_id = @studentId",
    pair,
  );
  const reply = (succeed: boolean, message: string): ParentDecisionReply => ({
    succeed,
    message,
    class: presentClass(service, classRow(db, classId)!, session),
  });
  if (!parent || !link) return reply(false, "This request has been declined or taken back.");
  const { display_name: name } = parent;
  if (link.approved) return reply(false, `${name} can see ${journal} already.`);
  const token = parameters.optionalText("token");
  if (token !== undefined && !isSameText(token, tokenOf(service, { classId, ...pair }))) {
    throw new ServiceError(404, "This link has ended.", "Please decide in the settings of your class.");
  }

  if (decision === DECLINED) {
    db.run("DELETE FROM family WHERE parent_id = @parentId AND child_id = @studentId", pair);
    return reply(true, `${name} was declined and can't see ${journal}.`);
  }
  letIn(service, pair);
  return reply(true, `${name} can now see ${journal}.`);
}

/** A family member who has asked for it sees the child's journal from now on. */
export function letIn(service: Service, { parentId, studentId }: Omit<FamilyRequest, "classId">): void {
  const { db } = service;
  db.run("UPDATE family SET approved = 1 WHERE parent_id = @parentId AND child_id = @studentId", {
    parentId,
    studentId,
  });
  tellLetIn(service, { parentId, studentId });
}

export function tellLetIn(
  { db, outbox, pageOrigin }: Service,
  { parentId, studentId }: Omit<FamilyRequest, "classId">,
): void {
  const { email } = personRow(db, parentId)!;
  if (!email) return;
  outbox.send({
    to: email,
    subject: `You can now see ${personRow(db, studentId)!.display_name}'s journal`,
    text: "A teacher has let you in. Have a look at what is new.",
    link: `${pageOrigin}/#/family/journals/${studentId}`,
  });
}
