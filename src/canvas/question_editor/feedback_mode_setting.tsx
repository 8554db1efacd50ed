/*
 * Lets a teacher choose between practice and assessment, and hands a changed copy of the question
 * to onChange. The choice isn't kept here: it is read from showCorrectResponse on each render, so
 * the select follows whatever question the caller passes next.
 */
import { useText } from "../../strings";
import { LabeledSelect } from "../object_settings/labeled_select";
import type { Question } from "../questions/question";

interface Props {
  question: Question;
  onChange: (question: Question) => void;
}

/** When students learn whether they were right. */
export function FeedbackModeSetting({ question, onChange }: Props) {
  // Has to stay above the return for polls: React needs the same hooks on each render, also when
  // the type changes while the editor is open.
  const t = useText("formativeAssessment");
  const { questionType, responseProperties } = question;
  // A poll has no right answers.
  if (questionType === "poll") return null;
  return (
    <LabeledSelect
      label={t("formativeAssessment:editQuestionModalFeedbackLabel")}
      testId=":edit-question-feedback-setting"
      value={responseProperties.showCorrectResponse ? "practice" : "assessment"}
      onUpdate={(mode) =>
        onChange({
          ...question,
          responseProperties: { ...responseProperties, showCorrectResponse: mode === "practice" },
        })
      }
      options={[
        {
          value: "practice",
          label: t("formativeAssessment:editQuestionModalFeedbackPracticeLabel"),
          description: t("formativeAssessment:editQuestionModalFeedbackPracticeDescription"),
        },
        {
          value: "assessment",
          label: t("formativeAssessment:editQuestionModalFeedbackAssessmentLabel"),
          description: t("formativeAssessment:editQuestionModalFeedbackAssessmentDescription"),
        },
      ]}
    />
  );
}
