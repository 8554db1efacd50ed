export type QuestionType = "select" | "true_false" | "poll";

/** Either a card with options to tap, or a zone onto which answer labels are dragged. */
export type PresentationMode = "canvas_widget" | "canvas_drag_and_drop";

export interface ResponseProperties {
  allowMultipleResponses: boolean;
  /** True lets students check their work as they go, false shows results after the post is approved. */
  showCorrectResponse: boolean;
}

/** A question on a page. Options, correct answers and students' answers are matched by their texts. */
export interface Question {
  questionId: string;
  questionText: string;
  questionType: QuestionType;
  presentationMode: PresentationMode;
  responseOptions: string[];
  /** A poll has none. */
  correctResponse?: string[];
  responseProperties: ResponseProperties;
  pageId?: string;
}

export interface QuestionResponse {
  questionId: string;
  response: string[];
}

export type QuestionMap = Record<string, Question>;
export type QuestionResponseMap = Record<string, QuestionResponse>;
