import { lazy, useState } from "react";
import { I18NProvider } from "../../strings";
import { createDefaultQuestion } from "../questions/convert_question";
import type { Question } from "../questions/question";

interface Props {
  /** Gets a question that is complete. */
  onSave: (question: Question) => void;
  onClose: () => void;
}

// Only teachers who write an activity need it.
const QuestionEditorModal = lazy(() => import("./question_editor_modal"));

/** Writes a new question for a page. */
export function CreateQuestionModal({ pageId, ...props }: Props & { pageId: string }) {
  const [question] = useState(() => createDefaultQuestion({ pageId }));
  return (
    <I18NProvider>
      <QuestionEditorModal {...props} question={question} action="create" />
    </I18NProvider>
  );
}

export function EditQuestionModal(props: Props & { question: Question }) {
  return (
    <I18NProvider>
      <QuestionEditorModal {...props} action="edit" />
    </I18NProvider>
  );
}
