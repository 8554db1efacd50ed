import { useState, type ComponentProps } from "react";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { LatePart } from "../../design/dialogs/late_part";
import { Modal } from "../../design/overlays/modal";
import { I18NProvider } from "../../strings";
import { createDefaultQuestion } from "../questions/convert_question";
import type { Question } from "../questions/question";

interface Props {
  /** Gets a question that is complete. */
  onSave: (question: Question) => void;
  onClose: () => void;
}

// Only teachers who write an activity need it.
const QuestionEditorModal = lazyComponent(() => import("./question_editor_modal"));

/** Writes a new question for a page. */
export function CreateQuestionModal({ pageId, ...props }: Props & { pageId: string }) {
  const [question] = useState(() => createDefaultQuestion({ pageId }));
  return <QuestionEditor {...props} question={question} action="create" />;
}

export function EditQuestionModal(props: Props & { question: Question }) {
  return <QuestionEditor {...props} action="edit" />;
}

/** Until its script is here the page is covered: a second press would open it twice. */
function QuestionEditor(props: ComponentProps<typeof QuestionEditorModal>) {
  return (
    <I18NProvider>
      <LatePart name="questionEditor" isNeeded fallback={<Modal />} onFailure={props.onClose}>
        <QuestionEditorModal {...props} />
      </LatePart>
    </I18NProvider>
  );
}
