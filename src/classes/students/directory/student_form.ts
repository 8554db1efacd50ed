import { ClassSignInMode } from "../../../core/records/enums";
import { MIN_PASSWORD_LENGTH } from "../../../core/shared/password_lengths";
import { validateEmail } from "../../../core/shared/validate_email";
import type { TextKey } from "../../../strings";

/** How a new student of a school signs in. */
export type AccountType = "classcode" | "password" | "google";

export interface StudentForm {
  studentFirstName: string;
  studentLastName: string;
  studentId: string;
  email: string;
  accountType: AccountType | "";
  password: string;
}

/** Marks a field, or needs words of its own. */
type FormProblem = { field: "email" | "password" } | { title: TextKey; message: TextKey };

/** What the form says, without what it doesn't ask for now and the blanks around. */
export function readForm(form: StudentForm): StudentForm {
  const asksForEmail = form.accountType !== "classcode";
  const trimmed = Object.entries(form).map(([field, text]) => [field, (text as string).trim()]);
  const { email, password, ...others } = Object.fromEntries(trimmed) as StudentForm;
  return {
    ...others,
    email: asksForEmail ? email : "",
    password: form.accountType === "password" ? password : "",
  };
}

export function isComplete(form: StudentForm): boolean {
  const { studentFirstName, studentLastName, studentId, accountType } = readForm(form);
  return Boolean(studentFirstName && studentLastName && studentId && accountType);
}

/** The first thing that keeps the student from signing in, in a class of this kind. */
export function findProblem(form: StudentForm, classSignInMode: string): FormProblem | undefined {
  const { email, password, accountType } = readForm(form);
  if (email) {
    if (accountType === "password" && !password) {
      return problem("isGoogleAccout", "noPasswordProvided");
    }
    if (accountType === "password" && password.length < MIN_PASSWORD_LENGTH) return { field: "password" };
    if (!validateEmail(email)) return { field: "email" };
  } else if (accountType === "google") {
    return problem("noEmailProvided", "emailRequiredIfGoogle");
  } else if (accountType === "password") {
    return problem("noEmailProvided", "emailRequired");
  } else if (classSignInMode === ClassSignInMode.ACCOUNT_SIGN_IN) {
    return problem("noEmailProvided", "emailRequiredForGoogleClass");
  }
  return undefined;
}

type TextName = TextKey extends infer Key
  ? Key extends `addStudentsSchoolDirectory:${infer Name}`
    ? Name
    : never
  : never;

function problem(title: TextName, message: TextName): FormProblem {
  return {
    title: `addStudentsSchoolDirectory:${title}` as TextKey,
    message: `addStudentsSchoolDirectory:${message}` as TextKey,
  };
}
