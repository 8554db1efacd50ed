/*
 * Checks how answers are sorted into categories, how equal texts are grouped and when the example
 * student is dropped. Helpers build the students and flatten categories into rows, so the expected
 * values fix the order of categories and students as well as the grades.
 */
import { expect, test } from "vitest";
import type { Question } from "../../canvas";
import { categorize, groupByText, withoutExample, type AnsweringStudent } from "./answers";

/**
 * The option "a,b" looks like "a" and "b" joined, so comparing joined texts could confuse them.
 * The right ones are listed as b, a to show that order doesn't count.
 */
const choice = {
  questionId: "q",
  questionType: "select",
  responseOptions: ["a,b", "a", "b", "c"],
  correctResponse: ["b", "a"],
} as Question;
const poll = { ...choice, questionType: "poll", responseOptions: ["10", "Yes", "2"] } as Question;

/**
 * Each further argument is one post's response to "q"; without any, the student has no posts.
 */
const student = (name: string, ...responses: string[][]): AnsweringStudent => ({
  id: name,
  name,
  answers: responses.map((response) => ({ q: { response } })),
});

const read = (question: Question, students: AnsweringStudent[]) =>
  categorize(question, students).map(({ value, answers }) => [
    value,
    ...answers.map((answer) => `${answer.student.name}: ${answer.text}`),
  ]);

test("answers to a question with right options", () => {
  const missing = student("Dylan", []);
  // This post has no entry for "q" and counts as missing, while the empty response above counts as
  // wrong.
  const beforeItWasAsked = { ...student("Isaac"), answers: [{}] };
  const students = [student("Noor"), student("Hana", ["a,b"]), missing, beforeItWasAsked];
  expect(read(choice, [...students, student("Felix", ["a", "b"])])).toEqual([
    ["Correct", "Felix: a, b"],
    ["Incorrect", "Hana: a,b", "Dylan: No Response"],
    ["No Response", "Noor: ", "Isaac: "],
  ]);
});

// Noor comes first, yet missing answers sort last. Felix's "No" is no option and is dropped.
test("answers to a poll count once for each option that there is", () => {
  expect(
    read(poll, [student("Noor", [""]), student("Hana", ["Yes", "10"]), student("Felix", ["No", "10"])]),
  ).toEqual([
    ["Yes", "Hana: Yes"],
    ["10", "Hana: 10", "Felix: 10"],
    ["No Response", "Noor: "],
  ]);
});

// When "Cat" and "Cow" remain, index 1 of "Dgo" now holds "Cow". That was an option before, so it
// isn't taken for a rewording and "Dgo" stays wrong.
test.each<[change: string, options: string[], correct: string[], after: string[]]>([
  ["nothing", ["Cat", "Dgo", "Cow"], ["Dgo"], ["Correct: Dgo", "Incorrect: Cow"]],
  ["a typo is mended", ["Cat", "Dog", "Cow"], ["Dog"], ["Correct: Dog", "Incorrect: Cow"]],
  ["two are swapped", ["Dgo", "Cat", "Cow"], ["Dgo"], ["Correct: Dgo", "Incorrect: Cow"]],
  ["one is removed", ["Cat", "Cow"], ["Cow"], ["Incorrect: Dgo", "Correct: Cow"]],
  ["one is added", ["Cat", "Dog", "Cow", "Hen"], ["Dog"], ["Correct: Dog", "Incorrect: Cow"]],
  ["another is right", ["Cat", "Dgo", "Cow"], ["Cow"], ["Incorrect: Dgo", "Correct: Cow"]],
  ["all are new", ["Red", "Blue", "Green"], ["Blue"], ["Incorrect: Dgo", "Incorrect: Cow"]],
])("what was chosen holds when %s", (_, responseOptions, correctResponse, after) => {
  const options = ["Cat", "Dgo", "Cow"];
  const students = ["Dgo", "Cow"].map((one) => ({
    ...student(one),
    answers: [{ q: { response: [one], options } }],
  }));
  const question = { ...choice, responseOptions, correctResponse };
  const gradeOf = (name: string) =>
    categorize(question, students).flatMap(({ value, answers }) =>
      answers.filter((answer) => answer.student.name === name).map(({ text }) => `${value}: ${text}`),
    );
  expect(students.flatMap(({ name }) => gradeOf(name))).toEqual(after);
});

test("equal answers stand together, and the example of a new class counts for nothing", () => {
  // Each chose one option where two are right, so all three land in the first and only category.
  const [{ answers } = { answers: [] }] = categorize(choice, [
    ...[student("A", ["c"]), student("B", ["a"]), student("C", ["c"])],
  ]);
  expect(groupByText(answers).map(([text, group]) => [text, group.length])).toEqual([
    ["c", 2],
    ["a", 1],
  ]);
  const example = student("Sample Student");
  expect(withoutExample([example, student("A")])).toHaveLength(1);
  expect(withoutExample([student("Sample Student", ["a"])])).toHaveLength(1);
});
