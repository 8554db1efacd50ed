/*
 * Checks the rules of the form for a new student, and how the directory takes in a student from
 * that form. Nothing is rendered and no request is made.
 */
import { expect, test } from "vitest";
import type { AddedStudents, SchoolStudent } from "../../../core/records/class_students";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { SchoolDirectory } from "./school_directory";
import { findProblem, isComplete, readForm, type StudentForm } from "./student_form";

/**
 * A complete class-code student, of whom a test changes only what it is about. The blank after the
 * last name is there for the trimming test.
 */
const form = (fields: Partial<StudentForm>): StudentForm => ({
  studentFirstName: "Mary Ann",
  studentLastName: "Smith ",
  studentId: "7",
  email: "",
  password: "",
  accountType: "classcode",
  ...fields,
});
const mary = { email: "mary@school.test", password: "20481632" };

// The second and third rows give an email and a password but keep the class code, so both are
// dropped before the check. That is why the third still ends in a missing email.
test.each<[what: string, fields: Partial<StudentForm>, mode: string, problem: string | undefined]>([
  ["a class code needs nothing more", {}, "class_code", undefined],
  ["nor does it send what was typed before", mary, "class_code", undefined],
  ["but lets nobody into a class with accounts", mary, "google", "emailRequiredForGoogleClass"],
  ["a short password", { ...mary, accountType: "password", password: "2048163" }, "google", "password"],
  ["one of 8 characters", { ...mary, accountType: "password" }, "google", undefined],
  ["no password", { ...mary, accountType: "password", password: " " }, "google", "noPasswordProvided"],
  ["no address", { accountType: "password" }, "class_code", "emailRequired"],
  ["no address at Google", { accountType: "google" }, "class_code", "emailRequiredIfGoogle"],
  ["a wrong address", { accountType: "google", email: "mary@school" }, "google", "email"],
])("%s", (_, fields, mode, problem) => {
  // One column covers both kinds of problem: the name of a marked field, or the part of the
  // message key after the colon, such as emailRequired.
  const found = findProblem(form(fields), mode);
  expect(found && ("field" in found ? found.field : found.message.split(":")[1])).toBe(problem);
});

test("blanks around an answer don't count, those inside stay", () => {
  expect(readForm(form(mary))).toMatchObject({
    studentFirstName: "Mary Ann",
    studentLastName: "Smith",
    email: "",
    password: "",
  });
  expect([isComplete(form({})), isComplete(form({ studentId: " " }))]).toEqual([true, false]);
});

test("the first student of a school is counted and chosen", () => {
  // An empty dialog will do, because takeFromForm doesn't touch it.
  const directory = new SchoolDirectory(
    {} as OpenDialog<AddedStudents>,
    { class_id: "class.1", name: "Choir" } as never,
  );
  directory.takeFromForm({ person_id: "person.1" } as SchoolStudent, true);
  expect([directory.studentCount, directory.chosen.length]).toEqual([1, 1]);
});
