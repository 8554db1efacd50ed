import { SIGN_IN_ERRORS, type SignedInPerson } from "../../src/core/records/sign_in";
import { wholeName } from "../../src/core/shared/names";
import { MIN_PASSWORD_LENGTH } from "../../src/core/shared/password_lengths";
import { deviceOf, type ApiRequest } from "../http/api";
import { refused, ServiceError } from "../http/errors";
import type { Parameters } from "../http/parameters";
import { newId } from "../ids";
import { hashInBackground } from "../passwords";
import { connectOnTheWayIn } from "../people/families/connect";
import { isStudentsAccount, studentsAccountRefused } from "../people/families/students_account";
import { randomIcon } from "../people/icons";
import { addStudent, createSampleClass } from "../people/membership";
import { personByEmail, personRow } from "../people/rows";
import { isUntouchedStudent } from "../people/untouched_account";
import type { Service } from "../service";
import { findJoinCode } from "./class_sign_in";
import { keepConsents, missingConsents, parseConsents } from "./consents";
import { signInPerson, type SignInMethod } from "./signed_in";
import { unsubscribeToken } from "./unsubscribe";
import { newVerificationLink } from "./verification_mails";
import { freeAddress } from "./ways_in";

export type NewRole = "teacher" | "parent" | "student" | "org_admin";

interface NewPerson {
  email: string;
  first_name: string;
  last_name: string;
  /** Absent for those whom an outside service signs in. */
  password_hash?: string;
  /** Checked by the outside service, or by a mail of ours that came back. */
  email_verified?: boolean;
  role: NewRole;
  consents: string[];
}

export async function createTeacher(request: ApiRequest): Promise<SignedInPerson> {
  const { service, db, parameters } = request;
  const person = await readForm(request, "teacher");
  const personId = db.transaction(() => {
    const id = createPerson(service, person);
    if (parameters.flag("sample_class")) createSampleClass(service, id);
    acceptTeacherInvite(request, id);
    return id;
  });
  return signInNewPerson(request, personId, "password");
}

export function acceptTeacherInvite({ db, parameters }: ApiRequest, personId: string): void {
  db.run(
    "UPDATE teacher_invite SET person_id = @personId WHERE invite_id = @inviteId AND person_id IS NULL",
    {
      personId,
      inviteId: parameters.optionalText("invite_id"),
    },
  );
}

/** The page signs the new student in itself, with the same password. */
export async function createStudent(request: ApiRequest): Promise<{ person: { person_id: string } }> {
  const { service, db, parameters, context } = request;
  // First of all, so that a mistyped code leaves no account behind.
  const { class_id } = findJoinCode(service, parameters.text("join_code"), deviceOf(context).address ?? "");
  const person = await readForm(request, "student");
  const person_id = db.transaction(() => {
    const id = createPerson(service, person);
    addStudent(service, class_id, id);
    return id;
  });
  welcome(service, person_id);
  return { person: { person_id } };
}

export async function createParent(request: ApiRequest): Promise<SignedInPerson> {
  const { db, parameters } = request;
  const holderId = personByEmail(db, parameters.text("email").trim())?.person_id;
  const isInvited = parameters.has("family_invite_id");
  // Others with an account are told to sign in to it, also whoever has pressed the wrong role with Google.
  if (holderId && !isUntouchedStudent(db, holderId) && isStudentsAccount(db, holderId, { isInvited })) {
    throw studentsAccountRefused();
  }
  const person = await readForm(request, "parent");
  const [personId, needsApproval = false] = db.transaction(() => {
    const parentId = createPerson(request.service, person);
    return [parentId, connectOnTheWayIn(request, parentId, true)];
  });
  return { ...signInNewPerson(request, personId, "password"), need_approval: needsApproval };
}

/** An administrator of no school yet: the right comes with the invitation's link, not with this form. */
export async function createOrgAdmin(request: ApiRequest): Promise<SignedInPerson> {
  const person = await readForm(request, "org_admin");
  const personId = request.db.transaction(() => createPerson(request.service, person));
  return signInNewPerson(request, personId, "password");
}

async function readForm({ service, parameters }: ApiRequest, role: NewRole): Promise<NewPerson> {
  const password = checkedPassword(parameters, "password");
  return {
    email: checkedEmail(service, parameters.text("email"), true),
    first_name: parameters.text("first_name"),
    last_name: parameters.text("last_name"),
    role,
    consents: parseConsents(parameters.optionalText("data_protection_requirements")),
    password_hash: await hashInBackground(password),
  };
}

/** All accounts begin here, whatever way people come in. Call it in a transaction, with all that belongs to the account. */
export function createPerson(
  service: Service,
  { email, password_hash, role, consents, ...person }: NewPerson,
): string {
  const { db, now } = service;
  // Somebody may have taken it a moment ago.
  const address = checkedEmail(service, email, true);
  if (missingConsents(service, role, consents)) {
    throw refused("Your consent is missing", "Please agree to the Terms of Service to use Kivora.");
  }
  const person_id = newId("person");
  const [first_name, last_name] = [person.first_name, person.last_name].map((name) =>
    name.trim().slice(0, 200),
  );
  const display_name = wholeName({ first_name, last_name });
  if (!display_name) throw refused("Please enter your name.");
  db.put("person", {
    person_id,
    email: address,
    email_verified: person.email_verified ?? false,
    password_hash,
    first_name,
    last_name,
    display_name,
    photo: randomIcon(),
    create_date: now(),
  });
  db.put("person_role", { person_id, role });
  keepConsents(service, person_id, consents);
  return person_id;
}

/** Once everything about the new account is certain. */
export function signInNewPerson(request: ApiRequest, personId: string, method: SignInMethod): SignedInPerson {
  welcome(request.service, personId);
  return signInPerson(request, personId, method, { isNewAccount: true });
}

export function welcome(service: Service, personId: string): void {
  const unsubscribe = `${service.pageOrigin}/#/unsubscribe/${unsubscribeToken(service, personId)}`;
  service.outbox.send({
    to: personRow(service.db, personId)!.email!,
    subject: "Welcome to Kivora",
    text: "Please confirm your email address with the link below.",
    link: newVerificationLink(service, personId),
    below: `No more tips from Kivora: ${unsubscribe}`,
  });
}

/** The address as it is kept, unless it can't be one or belongs to somebody else. */
export function checkedEmail({ db }: Service, typed: string, isOwn = false): string {
  const email = typed.trim();
  if (!/^[^\s@<>"]+@[^\s@<>"]+\.[^\s@<>".]+$/.test(email) || email.length > 254) {
    throw refused("Invalid Email", "Please enter a valid email address.");
  }
  if (db.has("SELECT 1 FROM person WHERE email = @email", { email })) {
    throw new ServiceError(
      SIGN_IN_ERRORS.emailInUse,
      "An account with this email address already exists",
      // Nobody else can sign in to it.
      isOwn ? "Please sign in to it, or use another address." : "Please use another address.",
    );
  }
  return email;
}

/** The same for a student, from those who look after them. */
export function checkedStudentEmail(service: Service, typed: string): string {
  freeAddress(service, typed.trim());
  return checkedEmail(service, typed);
}

export function checkedPassword(
  parameters: Parameters,
  name: string,
  shortest = MIN_PASSWORD_LENGTH,
): string {
  const password = parameters.text(name);
  if (password.length < shortest || password.length > 1000) {
    throw refused("Please choose a longer password.", `It needs at least ${shortest} characters.`);
  }
  return password;
}
