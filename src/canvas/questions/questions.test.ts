/*
 * Exercises the question store, the conversion of a question to another form and the check of its
 * fields, all without a canvas. The store cases change what they work on, so each begins with a
 * new store that holds the one question "q". The other two groups mostly run tables, where a row
 * gives the input and the expected result.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { convertQuestion, createDefaultQuestion, getTrueFalseOptions } from "./convert_question";
import type { PresentationMode, Question, QuestionType } from "./question";
import { QuestionStore } from "./question_store";
import { validateQuestion } from "./validate_question";

function question(fields: Partial<Question> = {}): Question {
  return {
    ...createDefaultQuestion({
      questionText: " Which? ",
      responseOptions: ["A", "B"],
      correctResponse: ["A"],
    }),
    ...fields,
  };
}

describe("the question store", () => {
  let store: QuestionStore;
  beforeEach(() => {
    store = new QuestionStore();
    store.setQuestion(question({ questionId: "q" }));
  });

  it("tells a new answer from the same one", () => {
    // The answers go to one store in turn, so each is compared with the one before. The second
    // changes nothing. The third has the same texts in another order, which counts as new, and so
    // does taking everything back with the empty one.
    const answers = [["A", "B"], ["A", "B"], ["B", "A"], []];
    expect(answers.map((answer) => store.setResponse("q", answer))).toEqual([true, false, true, true]);
    expect(store.setResponse("unknown", ["A"])).toBe(false);
  });

  it("keeps the answer of a removed question, but takes no new one", () => {
    store.setResponse("q", ["A"]);
    store.removeQuestion("q");
    expect(store.getAllResponses()).toEqual({ q: { questionId: "q", response: ["A"] } });
    expect(store.setResponse("q", ["B"])).toBe(false);
  });

  it("leaves a snapshot alone that it was refreshed from", () => {
    const questions = store.getAllQuestions();
    const responses = store.getAllResponses();
    // The snapshots are plain objects made for the caller, and a refresh copies their entries into
    // new maps. So the answer and the removal that follow reach neither: `questions` still has
    // "q", and `responses` stays empty.
    store.refresh(questions, responses);
    store.setResponse("q", ["A"]);
    store.removeQuestion("q");
    expect([Object.keys(questions), responses]).toEqual([["q"], {}]);
    store.refresh();
    expect(store.getAllResponses()).toEqual({});
  });

  it("has no answers while somebody prepares the questions", () => {
    store.takesAnswers = false;
    expect(store.setResponse("q", ["A"])).toBe(false);
    // With answers switched off a refresh drops those it is given, though it still takes over the
    // questions.
    store.refresh(store.getAllQuestions(), { q: { questionId: "q", response: ["A"] } });
    expect(store.getAllResponses()).toEqual({});
  });
});

describe("changing the form of a question", () => {
  // A row holds the source fields, then the correct answers and the options expected. In the
  // first, the correct "C" and "A" become the two options in that order, "B" goes, and just "C"
  // stays correct.
  it.each<[Partial<Question>, string[], string[]]>([
    [{ responseOptions: ["A", "B", "C"], correctResponse: ["C", "A"] }, ["C"], ["C", "A"]],
    [{ responseOptions: ["Y"] }, [], ["Y", ""]],
    [{ responseOptions: ["A", "B"], correctResponse: ["B"] }, ["B"], ["A", "B"]],
    [{}, [], ["True", "False"]],
  ])("makes true or false of %j", (from, correctResponse, responseOptions) => {
    expect(getTrueFalseOptions(from)).toEqual({ correctResponse, responseOptions });
  });

  const several = question({
    responseOptions: ["A", "B", "C"],
    correctResponse: ["B", "C"],
    responseProperties: { allowMultipleResponses: true, showCorrectResponse: true },
  });
  // After the form come the correct answers, whether several may be chosen, and whether the
  // correct one is shown. A poll loses its answers and shows none. True or false keeps "B", the
  // first of two, and here allows several when dragged but not on a card.
  it.each<[PresentationMode, QuestionType, string[] | undefined, boolean, boolean]>([
    ["canvas_widget", "poll", undefined, true, false],
    ["canvas_widget", "true_false", ["B"], false, true],
    ["canvas_drag_and_drop", "select", ["B", "C"], true, true],
    ["canvas_drag_and_drop", "poll", undefined, true, false],
    ["canvas_drag_and_drop", "true_false", ["B"], true, true],
  ])("to %s %s", (mode, type, correctResponse, allowMultipleResponses, showCorrectResponse) => {
    const converted = convertQuestion(several, mode, type)!;
    expect(converted).toMatchObject({
      questionId: several.questionId,
      questionType: type,
      presentationMode: mode,
    });
    expect(converted.correctResponse).toEqual(correctResponse);
    expect(converted.responseProperties).toEqual({ allowMultipleResponses, showCorrectResponse });
  });

  it("leaves a question alone that has the form already, and knows no others", () => {
    expect(convertQuestion(several, "canvas_widget", "select")).toBe(several);
    expect(convertQuestion(several, "canvas_widget", "essay" as QuestionType)).toBeNull();
  });
});

describe("checking a question", () => {
  // One more than the 8 that a select question on a card may have, yet within a poll's 10.
  const nine = Array.from("ABCDEFGHI");
  it.each<[string, Partial<Question>, string[]]>([
    ["a good one", {}, []],
    ["nine options", { responseOptions: nine }, ["tooManyResponseOptions 8"]],
    ["nine options in a poll", { responseOptions: nine, questionType: "poll" }, []],
    ["blank options don't count", { responseOptions: [...nine.slice(0, 8), " "] }, []],
    ["one option on a card", { responseOptions: ["A"] }, ["tooFewResponseOptions 2"]],
    ["one option to drag", { responseOptions: ["A"], presentationMode: "canvas_drag_and_drop" }, []],
    ["no answer", { correctResponse: ["Z"] }, ["correctResponseRequired"]],
    [
      "a blank answer",
      { responseOptions: ["A", "B", " "], correctResponse: [" "] },
      ["correctResponseRequired"],
    ],
    [
      "two answers to true or false",
      { questionType: "true_false", correctResponse: ["A", "B"] },
      ["tooManyCorrectResponseOptions 1"],
    ],
    ["a blank text", { questionText: "  " }, ["questionTextRequired"]],
  ])("%s", (_, fields, expected) => {
    const result = validateQuestion(question(fields));
    // Errors become the key's name and its values, such as "tooManyResponseOptions 8", in the
    // order options, answers, text. A row thus also fails on an error that it doesn't list.
    const errors = [result.responseOptionsError, result.correctResponseError, result.questionTextError]
      .filter((error) => error !== undefined)
      .map(({ i18nKey, values }) => [i18nKey.split(":")[1], ...Object.values(values ?? {})].join(" "));
    expect(errors).toEqual(expected);
    expect(result.valid).toBe(expected.length === 0);
  });

  it("brings the settings in line with the answers", () => {
    const settings = (fields: Partial<Question>) => {
      const { correctResponse, responseProperties } = validateQuestion(question(fields)).question;
      return [correctResponse, responseProperties.allowMultipleResponses];
    };
    expect(settings({ correctResponse: ["A", "B"] })).toEqual([["A", "B"], true]);
    // The setting follows the number of correct answers, not the presentation: a single one gives
    // false for dragging too.
    expect(settings({ presentationMode: "canvas_drag_and_drop" })).toEqual([["A"], false]);
    expect(settings({ questionType: "poll" })).toEqual([undefined, true]);
  });
});
