/*
 * Edits a draft of a question and hands it over only when it is complete. The type settings, the
 * feedback setting, the text field, the list of options and a found suggestion each replace the
 * draft as a whole, and confirm passes it through validateQuestion to onSave. Errors are kept
 * beside the draft and go away part by part as the teacher works on what they are about. The draft
 * must be replaced and not mutated, since holdsWork compares it with the initial question by
 * identity.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { TextField } from "../../design/core/text_field";
import { Activities } from "../../design/icons/activities";
import { StringTrans, useText } from "../../strings";
import { SettingsModal } from "../object_settings/settings_modal";
import { convertQuestion, createDefaultQuestion } from "../questions/convert_question";
import type { Question } from "../questions/question";
import { validateQuestion, type QuestionValidation } from "../questions/validate_question";
import { FeedbackModeSetting } from "./feedback_mode_setting";
import { FindQuestionsModal } from "./find_questions_modal";
import type { SuggestedQuestion } from "./suggested_question_card";
import styles from "./question_editor.module.css";
import { QuestionTypeSettings } from "./question_type_settings";
import { ResponseOptionsList } from "./response_options_list";

interface QuestionEditorModalProps {
  question: Question;
  onSave: (question: Question) => void;
  onClose: () => void;
  /**
   * A question being edited keeps its presentation mode; a new one may still change it.
   */
  action: "create" | "edit";
}

type Errors = Pick<QuestionValidation, "questionTextError" | "responseOptionsError" | "correctResponseError">;

/** Nothing changes on the page before the question is confirmed and complete. */
export default observer(function QuestionEditorModal({
  question: initialQuestion,
  onSave,
  onClose,
  action,
}: QuestionEditorModalProps) {
  const t = useText("formativeAssessment");
  // Takes the prop on the first render only. Another question passed later wouldn't reach the
  // draft.
  const [question, setQuestion] = useState(initialQuestion);
  // Messages come in only through confirm, so a teacher who is still writing isn't told what is
  // missing.
  const [errors, setErrors] = useState<Errors>({});
  const [isFindingQuestions, setFindingQuestions] = useState(false);

  // For changes of type, mode and options. Any of these may settle both errors about the answers,
  // so those two go, while one about the text stays until the text is changed.
  const changeAnswers = (changed: Question) => {
    setErrors({ questionTextError: errors.questionTextError });
    setQuestion(changed);
  };
  // Builds the draft anew around the suggestion, but with the old questionId and pageId, so that
  // it remains the same question on the same page.
  const takeSuggestion = (suggestion: SuggestedQuestion) => {
    const { questionId, pageId, presentationMode } = question;
    // This is a canvas_widget question at first. If a canvas_drag_and_drop question is being
    // edited, the conversion below brings it back to that mode, which also sets
    // allowMultipleResponses to true.
    const taken = createDefaultQuestion({ ...suggestion, questionId, pageId });
    // What is on the page already can't become a question of the other kind.
    setQuestion(action === "edit" ? convertQuestion(taken, presentationMode, "select")! : taken);
  };
  const confirm = () => {
    // What is saved is the question that validateQuestion returns, not the draft. The fields left
    // over in found are the errors.
    const { valid, question: complete, ...found } = validateQuestion(question);
    if (valid) onSave(complete);
    else setErrors(found);
  };

  return (
    <SettingsModal
      open
      p={3}
      title={t("formativeAssessment:editQuestionModalTitle")}
      onClose={onClose}
      onConfirm={confirm}
      holdsWork={question !== initialQuestion}
    >
      <div className={styles.editor}>
        <QuestionTypeSettings question={question} onChange={changeAnswers} questionAction={action} />
        <FeedbackModeSetting question={question} onChange={setQuestion} />
        <TextField
          multiline
          fullWidth
          rows={2}
          id="editQuestion"
          testId=":edit-question-text"
          label={t("formativeAssessment:editQuestionModalQuestion")}
          value={question.questionText}
          error={errors.questionTextError !== undefined}
          helperText={errors.questionTextError && <StringTrans localizationKey={errors.questionTextError} />}
          onChange={({ target }) => {
            // The answers weren't touched, so their errors stay.
            setErrors({ ...errors, questionTextError: undefined });
            setQuestion({ ...question, questionText: target.value });
          }}
        />
        {flagStore.isOn("enable-question-generation") && (
          <Button
            variant="outlined"
            color="primary"
            testId=":find-questions-button"
            startIcon={<Activities size={20} />}
            className={styles.find}
            onClick={() => setFindingQuestions(true)}
          >
            {t("formativeAssessment:findQuestionsButton")}
          </Button>
        )}
        <section className={styles.answers}>
          <h3 className={styles.label}>{t("formativeAssessment:editQuestionModalResponse")}</h3>
          <div role="alert" className={styles.errors}>
            <p data-testid=":response-options-error">
              <StringTrans localizationKey={errors.responseOptionsError} />
            </p>
            <p data-testid=":correct-response-error">
              <StringTrans localizationKey={errors.correctResponseError} />
            </p>
          </div>
          <ResponseOptionsList question={question} onUpdateQuestion={changeAnswers} />
        </section>
      </div>
      {isFindingQuestions && (
        <FindQuestionsModal onClose={() => setFindingQuestions(false)} onUpdate={takeSuggestion} />
      )}
    </SettingsModal>
  );
});
