import type { EmailEdit, PersonIcon } from "../../../src/core/records/class_students";
import type { StudentRecord } from "../../../src/core/records/class_info";
import { MIN_STUDENT_PASSWORD_LENGTH } from "../../../src/core/shared/password_lengths";
import { inWords } from "../../../src/core/shared/in_words";
import { tidyName, wholeName, type Names } from "../../../src/core/shared/names";
import { setPassword } from "../../accounts/passwords";
import { checkedStudentEmail, checkedPassword } from "../../accounts/sign_up";
import { keepForSchool, replaceWaysIn } from "../../accounts/ways_in";
import { noteDeed } from "../../core/deeds";
import type { ApiRequest } from "../../http/api";
import { gone, refused, ServiceError } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { refuseToHandOver } from "../../people/hand_over";
import { ICONS, photoUrl } from "../../people/icons";
import { isOnlyStudent } from "../../people/only_student";
import { AS_GUEST, classesOfStudent, presentStudent } from "../../people/present_class";
import { list } from "../../http/record_list";
import { teacherEmails } from "../../people/roles";
import { personByEmail, classRow, personRow, type ClassRow, type PersonRow } from "../../people/rows";
import { managedClass } from "../../people/requested_class";
import {
  administersSchool,
  allowManaging,
  isShownAtSchool,
  isStaff,
  isStudentOf,
  managesClass,
  managesStudent,
  schoolsOfStudent,
  worksAtSchool,
} from "../../people/rights";
import { changeOutsideIds, outsideIds } from "../../people/roster_ids";
import { LONGEST_STUDENT_ID } from "../../people/student_ids";
import type { Service } from "../../service";
import { isOf, presentSchoolStudent, refuseTakenId } from "./directory";

/** What teachers and administrators change in a student's account. Each reply carries what was saved. */

type EditRequest = ApiRequest<PersonSession>;

const NAMES = ["display_name", "first_name", "last_name"] as const;

/** Whatever class or school the request names: the student decides who may change them. */
function managedStudent(request: EditRequest): PersonRow {
  const row = requestedStudent(request, "student_id");
  allowManaging(request.db, request.session.personId, row.person_id);
  return row;
}

function requestedStudent({ db, parameters }: EditRequest, name: string): PersonRow {
  const row = personRow(db, parameters.text(name));
  if (!row) throw gone("This student no longer exists.");
  return row;
}

/** What adults who also learn in a class are called, and how they come in, is their own business. */
function onlyStudent(request: EditRequest): PersonRow {
  const row = managedStudent(request);
  if (!isOnlyStudent(request.db, row.person_id)) {
    throw new ServiceError(
      403,
      "This account isn't only a student's.",
      "Its owner changes the name, the email address and the password in their own settings.",
    );
  }
  return row;
}

/**
 * Who only has the student in a class, or had them at their school, reads who they are, and nothing of their school and other
 * classes.
 */
export function studentInfo(request: EditRequest): { student: StudentRecord } {
  const { service, db, parameters, session } = request;
  const row = requestedStudent(request, "person_id");
  const isManaged = managesStudent(db, session.personId, row.person_id);
  const isTheirs = theirs(request);
  const orgId =
    parameters.optionalText("org_id") ?? classRow(db, parameters.optionalText("class_id"))?.org_id;
  const isKnown =
    classesOfStudent(db, row.person_id).some(isTheirs) ||
    (orgId && isShownAtSchool(db, session.personId, orgId, row.person_id));
  if (!isManaged && isKnown) {
    const profile_photo_url = photoUrl(service, row.photo);
    const schools = { student_active_org_ids: [], student_archived_org_ids: [] };
    const student = presentSchoolStudent(service, row, false, isTheirs);
    return { student: { ...student, ...AS_GUEST, ...schools, profile_photo_url } };
  }
  allowManaging(db, session.personId, row.person_id);
  return { student: presentSchoolStudent(service, row, true, orgId ? isOf(orgId) : isTheirs) };
}

/** The classes in which they have the student. */
const theirs =
  ({ db, session }: EditRequest) =>
  ({ class_id }: Pick<ClassRow, "class_id">) =>
    managesClass(db, session.personId, class_id);

/** What a student sees of themselves. */
export function ownInfo({ service, db, session }: EditRequest): { student: StudentRecord } {
  return { student: presentStudent(service, personRow(db, session.personId)!, false) };
}

export function editNames(request: EditRequest): Partial<StudentRecord> {
  const { db, parameters } = request;
  const row = onlyStudent(request);
  const { person_id } = row;
  const names = NAMES.filter((name) => parameters.has(name)).map((name) => [
    name,
    tidyName(parameters.text(name)),
  ]);
  const changes = Object.fromEntries(names) as Partial<Record<(typeof NAMES)[number], string>>;
  if (!names.length || Object.values(changes).includes("")) throw refused("Please enter a name.");
  const isRostered = outsideIds(db, person_id, "clever", "classlink").length > 0;
  if (isRostered && (changes.first_name ?? changes.last_name) !== undefined) {
    throw new ServiceError(
      403,
      "This name comes from your school's roster.",
      "Please change it in Clever or ClassLink.",
    );
  }
  const { first_name, last_name } = { ...row, ...changes };
  const display_name = changes.display_name ?? displayNameAfter(row, { first_name, last_name });
  const saved = { person_id, first_name, last_name, display_name };
  db.change("person", saved);
  return saved;
}

/** Whoever is called by the first name in class, or by the whole name, still is after a correction. Any other name was chosen. */
export function displayNameAfter(former: PersonRow, names: Names): string {
  const { display_name: called } = former;
  // Nothing was wrong but where the surname begins: "Ana Garcia" had it in her first name, too.
  if (called === wholeName(names)) return called;
  if (called === former.first_name) return names.first_name;
  return called === wholeName(former) ? wholeName(names) : called;
}

export function editSchoolId(request: EditRequest): { org_person_id: string } {
  const { db, parameters, session } = request;
  const { person_id } = managedStudent(request);
  const org_person_id = parameters.text("org_person_id").trim().slice(0, LONGEST_STUDENT_ID);
  const schools = schoolsOfStudent(db, person_id);
  // By it a school also finds those in its archive, whoever else looks after them meanwhile.
  allow(!schools.length || schools.some((orgId) => worksAtSchool(db, session.personId, orgId)));
  for (const orgId of schools) refuseTakenId(db, orgId, org_person_id, person_id);
  db.change("person", { person_id, org_person_id });
  return { org_person_id };
}

/** An address that belongs to another student of theirs is answered with that student, so that both can be merged. */
export function editEmail(request: EditRequest): EmailEdit {
  const { service, db, parameters, session } = request;
  const row = onlyStudent(request);
  const { person_id } = row;
  const present = () => presentSchoolStudent(service, personRow(db, person_id)!, true, theirs(request));
  const typed = parameters.typed("email") || null;
  if (typed?.toLowerCase() === row.email?.toLowerCase()) return { student: present() };
  const holder = personByEmail(db, typed);
  if (
    holder &&
    managesStudent(db, session.personId, holder.person_id) &&
    isOnlyStudent(db, holder.person_id)
  ) {
    return {
      student: present(),
      existing_email_user: presentSchoolStudent(service, holder, true, theirs(request)),
    };
  }
  const email = typed && checkedStudentEmail(service, typed);
  keepForSchool(service, session.personId, person_id);
  replaceWaysIn(service, person_id, { email });
  return { student: present() };
}

export async function changePasswordInClass(request: EditRequest): Promise<void> {
  const { service, db, session } = request;
  const { class_id } = managedClass(request);
  const student = onlyStudent(request);
  allow(isStudentOf(db, student.person_id, class_id));
  await savePassword(request, student);
  tellPasswordChanged(service, class_id, student, session.personId);
}

/** All teachers of the class hear of it. */
export function tellPasswordChanged(
  { db, outbox }: Service,
  classId: string,
  { display_name }: PersonRow,
  changedBy: string,
): void {
  const { class_name } = classRow(db, classId)!;
  for (const email of teacherEmails(db, classId)) {
    outbox.send({
      to: email,
      subject: `${display_name}'s password was changed`,
      text: `${personRow(db, changedBy)!.display_name} gave ${display_name} of ${class_name} a new password.`,
    });
  }
}

export async function changePassword(request: EditRequest): Promise<void> {
  const { db, parameters, session } = request;
  const student = onlyStudent(request);
  const schools = schoolsOfStudent(db, student.person_id);
  // Students whose class is in no school have nobody but Kivora's staff, who name none.
  const orgId = parameters.typed("org_id") || null;
  allow(
    orgId
      ? administersSchool(db, session.personId, orgId) && schools.includes(orgId)
      : isStaff(db, session.personId),
  );
  await savePassword(request, student);
}

async function savePassword(
  { service, parameters, session }: EditRequest,
  { person_id, email }: PersonRow,
): Promise<void> {
  if (!email) throw refused("This student has no email address to sign in with.");
  const password = checkedPassword(parameters, "new_password", MIN_STUDENT_PASSWORD_LENGTH);
  keepForSchool(service, session.personId, person_id);
  await setPassword(service, person_id, password);
}

/** Who has a roster's id signs in with the roster's account, so only Kivora's staff give them. */
export const editRosterIds =
  (provider: "clever" | "classlink") =>
  (request: EditRequest): { student: StudentRecord } => {
    const { service, db, parameters, session } = request;
    allow(isStaff(db, session.personId));
    // Also of somebody who is in no class yet.
    const row = personRow(db, parameters.text("student_id"));
    if (!row) throw gone("This student no longer exists.");
    const { person_id } = row;
    refuseToHandOver(request, person_id);
    changeOutsideIds(db, person_id, provider, parameters.optionalText(`${provider}_ids`));
    noteDeed(request, person_id, `${provider} ids changed`);
    return { student: presentStudent(service, personRow(db, person_id)!, true) };
  };

export function personIcons({ service }: EditRequest) {
  return list<PersonIcon>(
    ICONS.map((icon) => ({
      icon_id: icon,
      display_name: iconName(icon),
      thumbnail_url: photoUrl(service, icon)!,
    })),
  );
}

export function iconName(icon: string): string {
  return inWords(icon);
}
