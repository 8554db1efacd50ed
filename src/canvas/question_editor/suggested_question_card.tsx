/*
 * Shows a suggested question with its options, the correct ones marked, and leaves it to onAdd
 * what taking it means.
 */
import { Button } from "../../design/core/button";
import { Add } from "../../design/icons/add";
import { useText } from "../../strings";
import type { Question } from "../questions/question";
import styles from "./question_editor.module.css";
import { CorrectnessMark } from "./response_option_row";

/**
 * Only the content of a question. Its id, page, type and properties are settled by the editor when
 * the suggestion is taken.
 */
export type SuggestedQuestion = Pick<Question, "questionText" | "responseOptions" | "correctResponse">;

interface Props {
  question: SuggestedQuestion;
  onAdd: () => void;
}

export function SuggestedQuestionCard({ question, onAdd }: Props) {
  const t = useText("formativeAssessment");
  // Without correct answers each option gets the empty mark. Options are matched by their texts,
  // which also serve as keys and so have to differ.
  const { questionText, responseOptions, correctResponse = [] } = question;
  return (
    <article className={styles.card}>
      <div className={styles.cardHead}>
        <h4>{questionText}</h4>
        <Button
          variant="outlined"
          color="primary"
          size="small"
          testId=":add-question"
          startIcon={<Add size={16} />}
          onClick={onAdd}
        >
          {t("formativeAssessment:findQuestionsAddQuestionButton")}
        </Button>
      </div>
      <ul>
        {responseOptions.map((option) => (
          <li key={option} className={styles.cardOption}>
            <CorrectnessMark isCorrect={correctResponse.includes(option)} />
            {option}
          </li>
        ))}
      </ul>
    </article>
  );
}
