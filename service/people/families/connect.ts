import type { FamilyLinkReply } from "../../../src/core/records/family";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import type { PersonSession } from "../../rights";
import type { Service } from "../../service";
import { findClassCode } from "../class_codes";
import { isFamilyOf, isHomeClass, isStudentOf } from "../rights";
import { acceptInvitation } from "./invitations";
import { askTeachers } from "./requests";
import { isStudentsAccount, studentsAccountRefused } from "./students_account";

interface FamilyLink {
  parentId: string;
  childId: string;
  classId: string;
  /** The code from the child's handout lets the family member in at once. */
  code?: string;
  /** With the class's sign-up link they choose the child themselves, and its teachers have to approve. */
  signupToken?: string;
}

/**
 * People sign up or in with something that connects them to a child: an invitation, a scanned code, or the child they
 * chose on the class's sign-up page. Answers whether a teacher still has to approve, and nothing without any of these.
 */
export function connectOnTheWayIn(
  { service, parameters }: Pick<ApiRequest, "service" | "parameters">,
  parentId: string,
  isNewAccount: boolean,
): boolean | undefined {
  const invitation = parameters.optionalText("family_invite_id");
  if (invitation) return acceptInvitation(service, invitation, parentId, isNewAccount);
  const childId = parameters.optionalText("child_id") ?? parameters.optionalText("parent_signup_student_id");
  if (!childId) return undefined;
  return connectFamily(service, {
    parentId,
    childId,
    classId: parameters.optionalText("class_id") ?? parameters.text("parent_signup_class_id"),
    code: parameters.optionalText("qr_code"),
    signupToken: parameters.optionalText("class_signup_token"),
  });
}

export function addParent({ service, parameters, session }: ApiRequest<PersonSession>): FamilyLinkReply {
  const childId = parameters.text("child_id");
  const needsApproval = connectFamily(service, {
    parentId: session.personId,
    childId,
    classId: parameters.text("class_id"),
    code: parameters.optionalText("qr_code"),
    signupToken: parameters.optionalText("class_signup_token"),
  });
  return { need_approval: needsApproval, student: { person_id: childId } };
}

/** Says whether a teacher still has to approve. While the class is closed to families, they see nothing of it. */
function connectFamily(service: Service, link: FamilyLink): boolean {
  const { db, now } = service;
  const { parentId, childId, classId, code, signupToken = "" } = link;
  // A code lets in at once, so it is for those alone who look after the student. Others' families ask them, too.
  const isHere = code ? isHomeClass(db, classId, childId) : isStudentOf(db, childId, classId);
  if (!isHere || childId === parentId) {
    throw gone("This student isn't in the class.", "Please ask the teacher for a new invitation.");
  }
  const found = findClassCode(service, code ?? signupToken, [code ? "family" : "signup"]);
  if (found?.class_id !== classId || (code && found.person_id !== childId)) {
    throw gone("This code has ended.", "Please ask the teacher for a new one.");
  }
  if (isFamilyOf(db, parentId, childId)) return false;
  if (isStudentsAccount(db, parentId, { isInvited: false })) throw studentsAccountRefused();
  const isWaiting = db.has("SELECT 1 FROM family WHERE parent_id = @parentId AND child_id = @childId", {
    parentId,
    childId,
  });
  // Who asks twice waits no longer, and the teachers' mails hold.
  if (code || !isWaiting) {
    const approved = Boolean(code);
    db.put("family", { parent_id: parentId, child_id: childId, approved, create_date: now() });
    if (!approved)
      askTeachers(service, { parentId, studentId: childId, classId: classToAsk(db, childId, classId) });
  }
  return !code;
}

/** The class itself, or for its guests one that looks after them. */
function classToAsk(db: Database, childId: string, classId: string): string {
  const homes = db.column(
    `SELECT class_id FROM home_class JOIN class USING (class_id)
     WHERE person_id = @childId AND archive_date IS NULL ORDER BY class_id = @classId DESC, create_date DESC`,
    { childId, classId },
  );
  return homes[0] ?? classId;
}
