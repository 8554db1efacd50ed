/*
 * Turns the report of a roster's dry run into the sentences that people read about it. dataErrors
 * goes through a table of messages and then adds the kinds whose data has another shape;
 * dataWarnings collects what may be imported all the same, in a map keyed by subject.
 * repeatedStudents and classWarning look at one class, and the roster import calls them only when
 * dataErrors found nothing. Nothing is kept between calls: each returns a new list, map or text,
 * so the import can add its own entries to the results.
 */
import type { ReactNode } from "react";
import { GRADE_LEVELS } from "../../console/constants/grades";
import type { RosterClass, RosterDryRunReport, RosterErrors } from "../../core/records/school_imports";
import { lostLetters } from "../../core/shared/names";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { SupportLink } from "../people/support_link";

const inFile = "Please modify your CSV file";

/**
 * Takes its words in two steps: the first call fixes whose address it is, and the function it
 * returns can be handed to map for the addresses.
 */
const foreignDomain = (whose: string) => (email: string) => (
  <>
    {whose} email "{email}" contains a domain that is not valid for your school or district.{"  "}Please
    contact <SupportLink /> to add valid email domains for your school
  </>
);

/**
 * One set of values for the password texts below, which differ only in their key.
 */
const passwordWords = (sid: string) => ({ sid, minLength: MIN_PASSWORD_LENGTH });

/** What is wrong with a roster, for each address, id or class that it concerns, in the order in which it is told. */
const DATA_ERRORS: Partial<Record<keyof RosterErrors, (subject: string) => ReactNode>> = {
  teacher_emails_with_invalid_domains: foreignDomain("Teacher"),
  existing_teachers_in_different_org: (email) => (
    <>
      Teacher email "{email}" is already part of another school. Please remove them from your CSV file, or
      contact <SupportLink /> for assistance.
    </>
  ),
  teacher_emails_of_others: (email) =>
    `Teacher email "${email}" has a Kivora account whose owner isn't a teacher yet. Please let a teacher invite them to a class as a co-teacher first, or use another address in your CSV file.`,
  unconfirmed_teacher_emails: (email) =>
    `Teacher email "${email}" isn't confirmed yet. Please ask the teacher to confirm it first. A new password by "Forgot Password" on the sign-in page does so, too.`,
  classes_with_too_many_students: (name) =>
    `Classes cannot have more than 100 students. Please modify (${name}) in your CSV file to contain fewer than 100 students.`,
  classes_with_too_many_teachers: (name) =>
    `Classes cannot have more than 20 teachers. Please modify (${name}) in your CSV file to contain fewer than 20 teachers.`,
  // Concerns the whole file, so it has no use for the subject, which dataErrors passes as an empty
  // text.
  too_many_classes: () => (
    <>
      You can't have more than 1000 classes in a single roster upload. {inFile} and split into several groups,
      or contact <SupportLink />.
    </>
  ),
  classes_with_too_many_sign_in_modes: (name) =>
    `You can only have one student sign in mode assigned to each class. Please modify (${name}) in your CSV file.`,
  classes_where_teacher_is_student: (name) =>
    `Teachers cannot be students in their own classes. Please modify (${name}) in your CSV file to remove teachers from being students in the class.`,
  teachers_with_too_many_classes: (teacher) =>
    `Teachers can't be in more than 50 classes. ${inFile} to reduce the number of classes for (${teacher}) and try again.`,
  students_missing_email: (id) =>
    `Student ID "${id}" is in an email or Google class, but does not have an email address assigned to them. ${inFile} to add a valid email address for this student and try again.`,
  students_missing_password: (id) =>
    `Student ID "${id}" is an email account, but does not have a password assigned to them. ${inFile} to add a password for this student and try again.`,
  non_email_students_with_passwords: (id) =>
    `Student ID "${id}" has no email address, but has a password assigned to them. Please remove the password or add an email address for this student and try again.`,
  students_with_multiple_passwords: (id) =>
    `Student ID "${id}" has multiple passwords assigned to them. ${inFile} to use the same password for this student and try again.`,
  students_with_multiple_emails: (id) =>
    `Student ID "${id}" has multiple email addresses assigned to them. ${inFile} to contain only one email address for each student ID and try again.`,
  students_with_google_and_email_accounts: (id) =>
    `Student ID "${id}" is listed as both an email and google account. ${inFile} to use only one account type, either email or Google, and try again.`,
  // The text is looked up when a message is made and not when the table is built on loading, so
  // the strings need not be ready before that.
  students_with_short_password: (id) => t("passwordErrors:shortPasswordMsg", passwordWords(id)),
  students_with_invalid_password: (id) => t("passwordErrors:invalidPasswordMsg", passwordWords(id)),
  students_with_reused_password: (id) => t("passwordErrors:reusedPasswordMsg", passwordWords(id)),
  students_with_known_password: (id) => t("passwordErrors:knownPasswordMsg", passwordWords(id)),
  students_with_bad_password: (id) => t("passwordErrors:genericBadPasswordMsg", passwordWords(id)),
};

export function dataErrors({ errors }: RosterDryRunReport): ReactNode[] {
  // The cast gives back the key types that Object.entries widens to string. A kind of error
  // without an entry in the table gets no message from this loop; the two kinds handled further
  // down are such.
  const kinds = Object.entries(DATA_ERRORS) as [keyof RosterErrors, (subject: string) => ReactNode][];
  // In students_with_same_email each address leads to the IDs that use it. A single ID, such as
  // ["4"], means that the address is a teacher's, while ["4", "9"] means that two students share
  // it, and both are named in one message.
  return [
    ...kinds.flatMap(([kind, words]) => {
      const subjects = errors[kind];
      if (!subjects) return [];
      // A list gives one message for each subject, so ["4", "9"] gives two and an empty list none;
      // any other truthy value gives exactly one. As map also passes the index, an entry must not
      // take a second parameter with another meaning.
      return Array.isArray(subjects) ? subjects.map(words) : [words("")];
    }),
    ...Object.entries(errors.students_with_same_email ?? {}).map(([email, ids]) =>
      ids.length === 1
        ? `Student ID "${ids[0]}" has the email address of a teacher (${email}). ${inFile} to use the student's own email address and try again.`
        : `Students must have unique email addresses. The following student ID's were assigned the same email address (${email}): ${ids.join(", ")}. Please edit your CSV file to make sure all student email addresses are unique.`,
    ),
    ...(errors.students_with_invalid_emails ?? []).map(foreignDomain("Student")),
  ];
}

/**
 * Gives one message for each listed ID and an empty list when there is none, which the import
 * takes as leave to look for warnings instead.
 */
export function repeatedStudents({ class_name, errors }: RosterClass): string[] {
  return errors.repeated_student_ids.map(
    (id) =>
      `Student Id "${id}" appears more than once in class ${class_name}. Please delete this duplicate row from your CSV file and try again.`,
  );
}

/** By what they are about: a class's warning also stands above it in the preview. */
export function dataWarnings(
  { warnings, class_data }: RosterDryRunReport,
  orgId: string,
): Map<string, ReactNode> {
  // A second text under the same key would replace the first. Hence the prefixes below: if student
  // "7" has several names in the file and another name at the school, the keys are "7" and "known
  // 7", and both warnings stay.
  const texts = new Map<string, ReactNode>();
  // Each grade is named once, however many classes have it: two classes with "K1" and one without
  // an unknown grade leave a single entry. The empty list makes flatMap drop a class.
  const grades = new Set(
    Object.values(class_data).flatMap(({ unknown_grade }) => (unknown_grade ? `"${unknown_grade}"` : [])),
  );
  // One warning covers all unknown grades, so it stands under a fixed key and not under that of a
  // class.
  if (grades.size) {
    texts.set(
      "grades",
      `Grade level of ${[...grades].join(", ")} not recognized. If you proceed, these classes will have the grade level "other". Please use ${GRADE_LEVELS.join(", ")} in your CSV file.`,
    );
  }
  for (const email of warnings.existing_teachers_in_different_org) {
    texts.set(
      email,
      `Teacher email "${email}" is associated with other schools. You can still add them to your school account, but their classes and students will NOT be moved to your school account.`,
    );
  }
  for (const email of warnings.new_teachers_to_be_added_warnings) {
    texts.set(
      email,
      `Teacher email "${email}", along with all their existing classes and students, will be added to your school account.`,
    );
  }
  for (const [id, names] of Object.entries(warnings.students_with_multiple_names)) {
    texts.set(
      id,
      `Student Id "${id}" had ${names.length} names listed in the CSV (${names.join(", ")}). Please make sure that this student ID was not assigned to two different students.`,
    );
  }
  for (const reused of warnings.students_reusing_email_and_overwriting_id) {
    const { email, current_student_id: current, new_student_id } = reused;
    // A student without an ID gets another sentence, as there is no old ID to compare with the new
    // one.
    const present = current
      ? `The existing student ID ${current} does not match the student ID on the CSV. `
      : "The existing student does not have a student ID, but one was added in the CSV. ";
    texts.set(
      email,
      `Student with email "${email}" already exists. ${present}If you proceed, the existing student with email "${email}" will be updated to have student ID ${new_student_id}.`,
    );
  }
  for (const { student_id, email } of warnings.students_with_emails_of_others) {
    texts.set(
      `address ${student_id}`,
      `The email address of student "${student_id}" (${email}) belongs to another Kivora account. If you proceed, the student will be added without it. If the account is their own, from another school, they can join the class with its join code. Otherwise please use another address in your CSV file.`,
    );
  }
  for (const { student_id, name, current_name } of warnings.students_with_other_names) {
    texts.set(
      `known ${student_id}`,
      `"${student_id}" is ${current_name} at your school, but "${name}" in your CSV file. If you proceed, ${current_name} will be added to the class. If this is another student, please correct the student ID in your CSV file.`,
    );
  }
  for (const { student_id, name, lacks_id } of warnings.new_students_with_known_names) {
    // Stops in the middle of a sentence on purpose; each of the two branches below brings its own
    // ending, so a change here must fit both.
    const question = `Student "${name}" (${student_id}) will be added, but your school has a student of this name already. If it is the same student, please`;
    // If the student at the school lacks an ID, the remedy lies there and not in the file, so the
    // text links to the page for it. The link opens in a new tab, which leaves the import open,
    // and the ID of the organization is encoded so that it stays one part of the address.
    texts.set(
      `new ${student_id}`,
      lacks_id ? (
        <>
          {question} give them this ID under{" "}
          <Link href={`#/org/${encodeURIComponent(orgId)}/unknown_students`} target="_blank">
            Assign Missing Student IDs
          </Link>
          , and choose the file again.
        </>
      ) : (
        `${question} correct the student ID in your CSV file.`
      ),
    );
  }
  return texts;
}

/**
 * Up to three remarks become one text, since the map holds one warning for each class.
 */
export function classWarning(row: RosterClass): string | undefined {
  const { class_name, exists_already, students } = row;
  // Whoever imports a file a second time would have all classes twice.
  const repeated = `${class_name} exists already, with the same teacher. This import adds another class of this name.`;
  const lost = lostLetters(students.map(({ name }) => name));
  // The filter drops false, undefined and empty parts, so no stray spaces remain. If nothing is
  // left, the empty text becomes undefined, and the import then stores no warning for the class.
  return [exists_already && repeated, lost, sizeWarning(row)].filter(Boolean).join(" ") || undefined;
}

function sizeWarning({ class_name, students }: RosterClass): string | undefined {
  const check = "If this is not correct, please double check your CSV file.";
  // The limits match the wording: 5 students give the first warning and 50 the second, while 6 to
  // 49 give none. A class without students falls under the first as well.
  if (students.length < 6) return `${class_name} has 5 or fewer students. ${check}`;
  return students.length > 49 ? `${class_name} has 50 or more students. ${check}` : undefined;
}
