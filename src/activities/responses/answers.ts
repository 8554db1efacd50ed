import type { Question, QuestionResponse } from "../../canvas";

interface Answer extends Pick<QuestionResponse, "response"> {
  /** Those that they could choose from, in the words of that time. */
  options?: readonly string[];
}

/** Whoever has the activity, with what each of their posts answers to the questions that it was asked. */
export interface AnsweringStudent {
  id: string;
  name: string;
  photo?: string;
  answers: readonly Partial<Record<string, Answer>>[];
}

interface GradedAnswer {
  /** How it counts: right, wrong or missing; in a poll the option itself. */
  value: string;
  student: AnsweringStudent;
  text: string;
}

/** Answers that count the same, in one colour wherever they show. */
export interface AnswerCategory {
  value: string;
  color: string;
  answers: readonly GradedAnswer[];
}

export const CORRECT = "Correct";
export const INCORRECT = "Incorrect";
const NO_RESPONSE = "No Response";

const COLORS: Partial<Record<string, string>> = {
  [CORRECT]: "var(--success)",
  [INCORRECT]: "var(--alertDark)",
  [NO_RESPONSE]: "var(--reportingNoResponse)",
};

/** Of a poll's options, in their order. They stand beside each other, so that neighbours differ. */
const POLL_COLORS = ["#4a6fb3", "#c8721c", "#7a4fa3", "#00798c", "#b03a6b", "#5b7a1f", "#8a5a3c", "#3a4a6b"];

const grade = (value: string, text = "") => ({ value, text });

/**
 * An option that was reworded in its place, for a typo, is still the one that they chose. It has left its place when that is
 * another's now, and of a question whose options are all new none is left.
 */
function inPresentWords({ responseOptions }: Question, { response, options = [] }: Answer): string[] {
  const isNew = (option: string) => !options.includes(option);
  if (responseOptions.every(isNew)) return response;
  return response.map((option) => {
    const there = responseOptions[options.indexOf(option)];
    return !responseOptions.includes(option) && there !== undefined && isNew(there) ? there : option;
  });
}

function gradeResponse(question: Question, answer: Answer): { value: string; text: string }[] {
  const isPoll = question.questionType === "poll";
  const response = inPresentWords(question, answer);
  const chosen = response.filter(Boolean).toSorted();
  if (!chosen.length) return [isPoll ? grade(NO_RESPONSE) : grade(INCORRECT, NO_RESPONSE)];
  if (isPoll) {
    return response.filter((one) => question.responseOptions.includes(one)).map((one) => grade(one, one));
  }
  // One by one: an option may hold a comma.
  const correct = (question.correctResponse ?? []).toSorted();
  const isRight = correct.length === chosen.length && correct.every((one, index) => one === chosen[index]);
  return [grade(isRight ? CORRECT : INCORRECT, chosen.join(", "))];
}

/** The example of a new class answers nothing. */
export function withoutExample(students: readonly AnsweringStudent[]): readonly AnsweringStudent[] {
  const [first] = students;
  return first?.name === "Sample Student" && !first.answers.length ? students.slice(1) : students;
}

const rank = ({ value }: AnswerCategory) => (value === CORRECT ? 0 : value === NO_RESPONSE ? 2 : 1);

/** What students have answered to a question. Right answers come first, missing ones last. */
export function categorize(question: Question, students: readonly AnsweringStudent[]): AnswerCategory[] {
  const byValue = new Map<string, GradedAnswer[]>();
  for (const student of students) {
    // A question that was added since has had no wrong answers.
    const given = student.answers.flatMap((answers) => answers[question.questionId] ?? []);
    const grades = given.length
      ? given.flatMap((answer) => gradeResponse(question, answer))
      : [grade(NO_RESPONSE)];
    for (const { value, text } of grades) {
      byValue.set(value, [...(byValue.get(value) ?? []), { value, text, student }]);
    }
  }
  const colorOf = (value: string) =>
    COLORS[value] ?? POLL_COLORS[question.responseOptions.indexOf(value) % POLL_COLORS.length]!;
  return [...byValue]
    .map(([value, answers]) => ({ value, answers, color: colorOf(value) }))
    .toSorted((one, other) => rank(one) - rank(other));
}

/** Equal answers together; numbers come first, in their order. */
export function groupByText(answers: readonly GradedAnswer[]): [text: string, GradedAnswer[]][] {
  const groups: Record<string, GradedAnswer[]> = Object.create(null) as Record<string, GradedAnswer[]>;
  for (const answer of answers) (groups[answer.text] ??= []).push(answer);
  return Object.entries(groups);
}
