/*
 * Completes partial questions and turns a question into another type or presentation mode. Both
 * ways build a new object from commonFields, a set of answers and the properties; in a conversion
 * the type decides which answers survive, and forcedProperties has the last word over what the
 * question said. The question passed in is never changed.
 */
import type { PresentationMode, Question, QuestionType, ResponseProperties } from "./question";

type Answers = Pick<Question, "correctResponse" | "responseOptions">;

/** Fills in what a question lacks, as a multiple-choice card. */
export function createDefaultQuestion(partial: Partial<Question>): Question {
  // A type or mode in partial is ignored, while its responseProperties win over the defaults
  // because they are spread last.
  return {
    ...commonFields(partial),
    questionType: "select",
    presentationMode: "canvas_widget",
    ...keptAnswers(partial),
    responseProperties: {
      allowMultipleResponses: false,
      showCorrectResponse: false,
      ...partial.responseProperties,
    },
  };
}

/** Two options and at most one correct answer, keeping the one that was correct. */
export function getTrueFalseOptions(question: Partial<Question>): Required<Answers> {
  const options = question.responseOptions ?? [];
  // Of several correct answers the first one listed stays.
  const correctResponse = (question.correctResponse ?? []).slice(0, 1);
  if (options.length === 0) return { correctResponse, responseOptions: ["True", "False"] };

  // Puts the correct option in front so that the cut to two can't drop it: A, B, C with C correct
  // becomes C, A.
  const correctFirst = [
    ...options.filter((option) => option === correctResponse[0]),
    ...options.filter((option) => option !== correctResponse[0]),
  ];
  // Two options keep their order, and a single one is joined by an empty text.
  const [first = "", second = ""] = options.length > 2 ? correctFirst : options;
  return { correctResponse, responseOptions: [first, second] };
}

/** The question in another form, or null for a form that doesn't exist. */
export function convertQuestion(
  question: Partial<Question>,
  presentationMode: PresentationMode,
  questionType: QuestionType,
): Question | null {
  // Gives back the very same object, so choosing the current form again doesn't count as a change
  // in the editor. Nothing is filled in on this path.
  if (question.questionType === questionType && question.presentationMode === presentationMode) {
    return question as Question;
  }
  if (presentationMode !== "canvas_widget" && presentationMode !== "canvas_drag_and_drop") return null;
  const answers = convertedAnswers[questionType]?.(question);
  if (!answers) return null;
  return {
    ...commonFields(question),
    questionType,
    presentationMode,
    ...answers,
    responseProperties: {
      allowMultipleResponses: false,
      showCorrectResponse: false,
      ...question.responseProperties,
      ...forcedProperties(presentationMode, questionType),
    },
  };
}

/**
 * An empty questionId counts as missing and is replaced by a random one, while an empty text is
 * kept.
 */
function commonFields(question: Partial<Question>): Pick<Question, "questionId" | "questionText" | "pageId"> {
  return {
    questionId: question.questionId || crypto.randomUUID(),
    questionText: question.questionText ?? "",
    pageId: question.pageId,
  };
}

function keptAnswers(question: Partial<Question>): Required<Answers> {
  return {
    correctResponse: question.correctResponse ?? [],
    responseOptions: question.responseOptions ?? [],
  };
}

const convertedAnswers: Record<QuestionType, (question: Partial<Question>) => Answers> = {
  select: keptAnswers,
  // The correct answers are dropped for good: a poll turned back into a select question starts
  // without any.
  poll: (question) => ({ responseOptions: question.responseOptions ?? [] }),
  true_false: getTrueFalseOptions,
};

/** What follows from the form, whatever the question said before. */
function forcedProperties(mode: PresentationMode, type: QuestionType): Partial<ResponseProperties> {
  const forced: Partial<ResponseProperties> = {};
  if (type === "poll") forced.showCorrectResponse = false;
  // Several labels can be dropped onto a zone, whereas a true_false card takes one answer. For
  // other cards nothing is forced, and the question's own value stays.
  if (mode === "canvas_drag_and_drop") forced.allowMultipleResponses = true;
  else if (type === "true_false") forced.allowMultipleResponses = false;
  return forced;
}
