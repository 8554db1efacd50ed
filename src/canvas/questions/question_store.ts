import type { Question, QuestionMap, QuestionResponse, QuestionResponseMap } from "./question";

/**
 * The questions and answers of one post, over all its pages. Objects on a canvas hold only a `questionId` and draw from
 * here. Stored records are values: to change one, set a new one.
 */
export class QuestionStore {
  #questions = new Map<string, Question>();
  #responses = new Map<string, QuestionResponse>();
  /** Off while somebody prepares pages for others: what they tap there would become everybody's answer. */
  takesAnswers = true;

  getQuestion(questionId: string | null | undefined): Question | undefined {
    return this.#questions.get(questionId ?? "");
  }

  setQuestion(question: Question): void {
    this.#questions.set(question.questionId, question);
  }

  /** The answer stays, for an undo that brings the question back. */
  removeQuestion(questionId: string | null | undefined): void {
    this.#questions.delete(questionId ?? "");
  }

  getResponse(questionId: string | null | undefined): QuestionResponse | undefined {
    return this.#responses.get(questionId ?? "");
  }

  /** Tells whether that changed anything. */
  setResponse(questionId: string, response: readonly string[]): boolean {
    if (!this.takesAnswers || !this.#questions.has(questionId)) return false;
    const stored = this.#responses.get(questionId)?.response;
    if (stored?.length === response.length && stored.every((text, index) => text === response[index]))
      return false;
    this.#responses.set(questionId, { questionId, response: [...response] });
    return true;
  }

  getAllQuestions(): QuestionMap {
    return Object.fromEntries(this.#questions);
  }

  getAllResponses(): QuestionResponseMap {
    return Object.fromEntries(this.#responses);
  }

  refresh(questions?: QuestionMap | null, responses?: QuestionResponseMap | null): void {
    this.#questions = new Map(Object.entries(questions ?? {}));
    this.#responses = new Map(this.takesAnswers ? Object.entries(responses ?? {}) : []);
  }

  clear(): void {
    this.refresh();
  }
}

/** The questions of the post that is being edited or viewed. A preview beside it brings a store of its own. */
export const questionStore = new QuestionStore();
