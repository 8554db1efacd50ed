/*
 * Translates between the texts that a question stores and the rows that its editor works on.
 * rowsOf and withRows are the two directions, and areOutdated tells when the rows no longer match
 * the question.
 */
import type { Question } from "../questions/question";

/** An option while it is edited, with an identity for its row. */
export interface ResponseRow {
  /**
   * Keeps rows with equal texts apart while they are edited or moved; withRows leaves it out of
   * the question.
   */
  id: string;
  value: string;
  isCorrect: boolean;
}

export function emptyRow(): ResponseRow {
  return { id: crypto.randomUUID(), value: "", isCorrect: false };
}

export function rowsOf({ responseOptions, correctResponse = [] }: Question): ResponseRow[] {
  // Correctness is looked up by text, so options with equal texts are marked together.
  return responseOptions.map((value) => ({
    ...emptyRow(),
    value,
    isCorrect: correctResponse.includes(value),
  }));
}

/** Whether the question was changed by somebody else than the rows. */
export function areOutdated(rows: readonly ResponseRow[], question: Question): boolean {
  const correct = rows.filter(({ isCorrect }) => isCorrect);
  return (
    differ(textsOf(rows), question.responseOptions) ||
    differ(textsOf(correct), question.correctResponse ?? [])
  );
}

export function withRows(question: Question, rows: readonly ResponseRow[]): Question {
  const correct = rows.filter(({ isCorrect }) => isCorrect);
  return {
    ...question,
    responseOptions: textsOf(rows),
    correctResponse: question.questionType === "poll" ? undefined : textsOf(correct),
  };
}

function textsOf(rows: readonly ResponseRow[]): string[] {
  return rows.map(({ value }) => value);
}

/** The order doesn't count. */
function differ(texts: readonly string[], others: readonly string[]): boolean {
  // Repeats don't count either: A, A matches A. With equally many distinct texts, looking in one
  // direction is enough.
  return new Set(texts).size !== new Set(others).size || texts.some((text) => !others.includes(text));
}
