// @vitest-environment jsdom
import { runInAction } from "mobx";
import { renderToStaticMarkup } from "react-dom/server";
import { beforeAll, expect, test } from "vitest";
import { accountStore } from "../../core/account/account_store";
import type { AuthUser, Role } from "../../core/records/account";
import type { Activity } from "../../core/records/activity";
import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { posts } from "../../journal";
import { loadi18nNamespaces } from "../../strings";
import { StudentResponse } from "./activity_responses";
import { QuestionsSummary } from "./questions_summary";

/**
 * The text serves as the id too, so a row can be told by its question. "Otter" is right wherever
 * there is a right answer, and a poll has none. Practice is switched on by showCorrectResponse
 * alone.
 */
const ask = (questionText: string, questionType: string, showCorrectResponse = false) => ({
  questionId: questionText,
  questionText,
  questionType,
  responseOptions: ["Otter", "Robin"],
  correctResponse: questionType === "poll" ? undefined : ["Otter"],
  responseProperties: { showCorrectResponse },
});
/**
 * Keyed by id, as the component expects. The keys keep the order of insertion, and the expected
 * rows below rely on it: Test, Practice, Poll.
 */
const questions = Object.fromEntries(
  [ask("Test", "select"), ask("Practice", "true_false", true), ask("Poll", "poll")].map((one) => [
    one.questionId,
    one,
  ]),
);
const activity = { prompt_id: "prompt.a", template_item: { questions } } as unknown as Activity;

/**
 * One post answers all three questions with "Otter", so a single approval status governs them
 * together. The name doubles as the person's id.
 */
const answering = (name: string, approval_status: APPROVAL_STATUS) => {
  const answers = Object.keys(questions).map((id) => [id, { questionId: id, response: ["Otter"] }]);
  const item = {
    item_id: `item.${name}`,
    approval_status,
    question_responses: Object.fromEntries(answers),
  } as ItemRecord;
  return new StudentResponse(name, name, undefined, [posts.take(item)]);
};

beforeAll(() => loadi18nNamespaces());

// Each case gives the viewer's role, the status of Noor's own answer and the rows as "question:
// names". Dylan's answer is approved in each of them, so where a student doesn't see his name, it
// is because he is somebody else. Without a status Noor isn't among the students at all.
test.each<[who: string, Role, own: APPROVAL_STATUS | undefined, seen: string[]]>([
  [
    "a teacher",
    "teacher",
    APPROVAL_STATUS.DRAFT,
    ["Test: Dylan Noor", "Practice: Dylan Noor", "Poll: Dylan Noor"],
  ],
  ["a child who hasn't answered", "student", undefined, ["Poll: Dylan"]],
  ["a child who has begun", "student", APPROVAL_STATUS.DRAFT, ["Practice: Noor", "Poll: Dylan Noor"]],
  [
    "a child who waits for approval",
    "student",
    APPROVAL_STATUS.TO_BE_REVIEWED,
    ["Practice: Noor", "Poll: Dylan Noor"],
  ],
  [
    "a child whose answer is approved",
    "student",
    APPROVAL_STATUS.APPROVED,
    ["Test: Noor", "Practice: Noor", "Poll: Dylan Noor"],
  ],
])("%s sees the results that are theirs to see", (_, currentRole, own, seen) => {
  // The person_id has to equal the id that answering gives Noor, since a student's own results are
  // found by it.
  runInAction(() => {
    accountStore.authUser = { person_id: "Noor" } as AuthUser;
    accountStore.currentRole = currentRole;
  });
  const students = [
    answering("Dylan", APPROVAL_STATUS.APPROVED),
    ...(own === undefined ? [] : [answering("Noor", own)]),
  ];
  document.body.innerHTML = renderToStaticMarkup(
    <QuestionsSummary activity={activity} students={students} />,
  );
  // All chose "Otter", so the names of a question stand in one list, Dylan first. The first
  // element with a dir in the summary is the question's text; the values of the legend carry a dir
  // too, but come later.
  const rows = [...document.querySelectorAll("details")].map((row) => {
    const names = [...row.querySelectorAll("li")].map(({ textContent }) => textContent);
    return `${row.querySelector("summary [dir]")?.textContent}: ${names.join(" ")}`;
  });
  expect(rows).toEqual(seen);
});
