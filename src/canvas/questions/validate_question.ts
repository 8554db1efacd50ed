/*
 * Checks a question and returns a tidied copy of it together with what is wrong. Blank options go
 * first, then correct answers that match none of the rest, and the counts that remain are held
 * against limits for the question's form. The three errors don't depend on each other, so several
 * can come back at once, and the copy comes back even then.
 */
import type { LocalizationKey } from "../../strings";
import type { PresentationMode, Question, QuestionType } from "./question";

export interface QuestionValidation {
  /** The question as it is to be stored: without blank options, with settings that fit its answers. */
  question: Question;
  valid: boolean;
  responseOptionsError?: LocalizationKey;
  correctResponseError?: LocalizationKey;
  questionTextError?: LocalizationKey;
}

const MAX_RESPONSE_OPTIONS: Record<PresentationMode, Record<QuestionType, number>> = {
  canvas_widget: { select: 8, poll: 10, true_false: 2 },
  canvas_drag_and_drop: { select: 16, poll: 16, true_false: 2 },
};

export function getMaxResponseOptions(question: Pick<Question, "presentationMode" | "questionType">): number {
  // An unknown mode or type gives 0, so a question of that kind has too many options as soon as it
  // has one.
  return MAX_RESPONSE_OPTIONS[question.presentationMode]?.[question.questionType] ?? 0;
}

export function validateQuestion(question: Question): QuestionValidation {
  const isPoll = question.questionType === "poll";
  const responseOptions = question.responseOptions.filter((option) => option.trim());
  // Compared with the kept options: a blank one can't be the correct answer.
  const correctResponse = (question.correctResponse ?? []).filter((answer) =>
    responseOptions.includes(answer),
  );

  const responseOptionsError = checkOptions(question, responseOptions.length);
  const correctResponseError = isPoll ? undefined : checkAnswers(question, correctResponse.length);
  const questionTextError = question.questionText.trim()
    ? undefined
    : { i18nKey: "formativeAssessment:questionTextRequired" as const };
  return {
    question: {
      ...question,
      responseOptions,
      correctResponse: isPoll ? undefined : correctResponse,
      responseProperties: {
        ...question.responseProperties,
        allowMultipleResponses: isPoll || correctResponse.length > 1,
      },
    },
    valid: !responseOptionsError && !correctResponseError && !questionTextError,
    responseOptionsError,
    correctResponseError,
    questionTextError,
  };
}

function checkOptions(question: Question, count: number): LocalizationKey | undefined {
  const max = getMaxResponseOptions(question);
  // With the maximum of 2 for true or false, such a question needs exactly two options on a card,
  // but one or two to drag.
  const min = question.presentationMode === "canvas_drag_and_drop" ? 1 : 2;
  if (count > max) return { i18nKey: "formativeAssessment:tooManyResponseOptions", values: { max } };
  if (count < min) return { i18nKey: "formativeAssessment:tooFewResponseOptions", values: { min } };
  return undefined;
}

function checkAnswers(question: Question, count: number): LocalizationKey | undefined {
  // Each counted answer is among the options, so a select question can exceed this limit only
  // through repeats: "A", "A", "B" for the options "A" and "B" counts 3.
  const max = question.questionType === "true_false" ? 1 : question.responseOptions.length;
  if (count === 0) return { i18nKey: "formativeAssessment:correctResponseRequired" };
  if (count > max) return { i18nKey: "formativeAssessment:tooManyCorrectResponseOptions", values: { max } };
  return undefined;
}
