/*
 * Shows a select for the type of a question and, if two flags are on, one for its presentation
 * mode. Either choice sends the question through convertQuestion together with the current value
 * of the other, so that answers and properties are adapted in the same step, and the result goes
 * to onChange. No choice is stored here.
 */
import { observer } from "mobx-react-lite";
import { flagStore } from "../../core/flags/flag_store";
import { useText } from "../../strings";
import { LabeledSelect } from "../object_settings/labeled_select";
import { convertQuestion } from "../questions/convert_question";
import type { PresentationMode, Question, QuestionType } from "../questions/question";
import styles from "./question_editor.module.css";

interface Props {
  question: Question;
  onChange: (question: Question) => void;
  /**
   * With "edit" the mode can be seen but not changed, because the question already has its object
   * on the page.
   */
  questionAction: "create" | "edit";
}

/** What kind of question it is, and how students answer it. */
export const QuestionTypeSettings = observer(function QuestionTypeSettings({
  question,
  onChange,
  questionAction,
}: Props) {
  const t = useText("formativeAssessment");
  const { questionType, presentationMode } = question;
  // Unless both flags are "ON" there is nothing to choose between, and the question keeps the mode
  // it has.
  const hasModes =
    flagStore.value("enable-quiz-canvas-widget") === "ON" &&
    flagStore.value("enable-quiz-drag-and-drop") === "ON";
  // The assertion holds because convertQuestion knows each type and mode offered here; a new entry
  // in the selects needs support there first. Answers may get lost on the way: options A, B, C
  // with C correct become C, A as true_false.
  const convert = (mode: PresentationMode, type: QuestionType) =>
    onChange(convertQuestion(question, mode, type)!);
  return (
    <div className={styles.settings}>
      <LabeledSelect<QuestionType>
        label={t("formativeAssessment:editQuestionModalQuestionType")}
        testId=":edit-question-type"
        value={questionType}
        onUpdate={(type) => convert(presentationMode, type)}
        options={[
          { value: "select", label: t("formativeAssessment:editQuestionModalQuestionTypeSelect") },
          { value: "true_false", label: t("formativeAssessment:editQuestionModalQuestionTypeTrueFalse") },
          { value: "poll", label: t("formativeAssessment:editQuestionModalQuestionTypePoll") },
        ]}
      />
      {hasModes && (
        <LabeledSelect<PresentationMode>
          label={t("formativeAssessment:editQuestionModalPresentationMode")}
          testId=":edit-question-presentation-mode"
          value={presentationMode}
          disabled={questionAction === "edit"}
          onUpdate={(mode) => convert(mode, questionType)}
          options={[
            {
              value: "canvas_widget",
              label: t("formativeAssessment:editQuestionModalPresentationModeWidget"),
            },
            {
              value: "canvas_drag_and_drop",
              label: t("formativeAssessment:editQuestionModalPresentationModeDragAndDrop"),
            },
          ]}
        />
      )}
    </div>
  );
});
