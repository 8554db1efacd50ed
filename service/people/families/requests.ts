import type { Database } from "../../database/database";
import type { Service } from "../../service";
import { teacherEmails } from "../roles";
import { classRow, personRow, type PersonRow } from "../rows";
import { IS_OPEN_TO_FAMILIES } from "./access";
import { childName } from "./child_names";

/** A family member who waits to be let in. They do in every class of the child: any of its teachers may decide. */
interface FamilyRequest {
  classId: string;
  parentId: string;
  studentId: string;
}

/** How teachers answer, in the page's requests and in the links of its mails. */
export const APPROVED = 1;
export const DECLINED = 0;

/** Where somebody else is signed in, the page then says so. */
const addressedTo = (email: string) => `nc_email=${encodeURIComponent(email)}`;

export function askTeachers(service: Service, request: FamilyRequest): void {
  const { db, outbox, pageOrigin } = service;
  const { classId, parentId, studentId } = request;
  const parent = personRow(db, parentId)!;
  const child = childName(db, classId, studentId);
  const page = `${pageOrigin}/#/class/${classId}/approve_parent/${parentId}/${studentId}`;
  const token = requestToken(service, request);
  for (const email of teacherEmails(db, classId)) {
    const proof = `token=${token}&${addressedTo(email)}`;
    outbox.send({
      to: email,
      subject: `${parent.display_name} wants to see ${child}'s journal`,
      text:
        `${parent.display_name} (${parent.email}) signed up as family in ${classRow(db, classId)!.class_name}. ` +
        "To let them in, follow this link:",
      link: `${page}/${APPROVED}?${proof}`,
      below: `You don't know them? Decline: ${page}/${DECLINED}?${proof}`,
    });
  }
}

/**
 * The proof that a link comes from such a mail. It acts without a question, so nobody else may be able to write one.
 * It holds for one request, and ends with the answer to it.
 */
export function requestToken(
  { db, secrets }: Service,
  { classId, parentId, studentId }: FamilyRequest,
): string {
  const { create_date } = db.get<{ create_date: number }>(
    "SELECT create_date FROM family WHERE parent_id = @parentId AND child_id = @studentId",
    { parentId, studentId },
  )!;
  return secrets.sign(["family request", classId, parentId, studentId, create_date].join(" "));
}

/** A family member who has asked for it sees the child's journal from now on. */
export function letIn(service: Service, { classId, parentId, studentId }: FamilyRequest): void {
  const { db } = service;
  db.change("family", { parent_id: parentId, child_id: studentId, approved: true });
  const display_name = childName(db, classId, studentId);
  tellLetIn(service, parentId, { person_id: studentId, display_name });
}

/** Whether any class of the student shows it to their family: some are closed for a while. */
export function isJournalOpen(db: Database, studentId: string): boolean {
  return db.has(
    `SELECT 1 FROM class_student JOIN class USING (class_id)
     WHERE person_id = @studentId AND ${IS_OPEN_TO_FAMILIES}`,
    { studentId },
  );
}

export function tellLetIn(
  { db, outbox, pageOrigin }: Service,
  parentId: string,
  child: Pick<PersonRow, "person_id" | "display_name">,
): void {
  const { email } = personRow(db, parentId)!;
  if (!email) return;
  const isOpen = isJournalOpen(db, child.person_id);
  outbox.send({
    to: email,
    subject: isOpen
      ? `You can now see ${child.display_name}'s journal`
      : `A teacher has let you in to ${child.display_name}'s journal`,
    text: isOpen
      ? "A teacher has let you in. Have a look at what is new."
      : "You see it as soon as the class is open to families.",
    link: `${pageOrigin}/#/family/journals/${child.person_id}?${addressedTo(email)}`,
  });
}
