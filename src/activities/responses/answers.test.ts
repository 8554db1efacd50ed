import { expect, test } from "vitest";
import type { Question } from "../../canvas";
import { categorize, groupByText, withoutExample, type AnsweringStudent } from "./answers";

const choice = {
  questionId: "q",
  questionType: "select",
  responseOptions: ["a,b", "a", "b", "c"],
  correctResponse: ["b", "a"],
} as Question;
const poll = { ...choice, questionType: "poll", responseOptions: ["10", "Yes", "2"] } as Question;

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
  const missing = { ...student("Dylan"), answers: [{}] };
  expect(
    read(choice, [student("Noor"), student("Hana", ["a,b"]), missing, student("Felix", ["a", "b"])]),
  ).toEqual([
    ["Correct", "Felix: a, b"],
    ["Incorrect", "Hana: a,b", "Dylan: No Response"],
    ["No Response", "Noor: "],
  ]);
});

test("answers to a poll count once for each option that there is", () => {
  expect(
    read(poll, [student("Noor", [""]), student("Hana", ["Yes", "10"]), student("Felix", ["No", "10"])]),
  ).toEqual([
    ["Yes", "Hana: Yes"],
    ["10", "Hana: 10", "Felix: 10"],
    ["No Response", "Noor: "],
  ]);
});

test("equal answers stand together, and the example of a new class counts for nothing", () => {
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
