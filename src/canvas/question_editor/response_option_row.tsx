/*
 * Draws one answer option as a text field, with a button that marks it as correct and a handle to
 * move it. The row keeps neither text nor mark: it reports changes through its callbacks and shows
 * what the list passes back. The empty row at the end is the same component with isPlaceholder
 * set, which turns off sorting and leaves out the handle.
 */
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { CheckCircle } from "../../design/icons/check_circle";
import { Reorder } from "../../design/icons/reorder";
import { useSortable } from "../../design/inputs/sortable";
import { useText } from "../../strings";
import styles from "./question_editor.module.css";
import type { ResponseRow } from "./response_rows";

interface Props {
  accessibilityLabel: string;
  responseOption: ResponseRow;
  onChange: (text: string) => void;
  toggleCorrectness: () => void;
  /**
   * Set for polls, whose options are neither right nor wrong.
   */
  correctnessDisabled: boolean;
  /**
   * Called when the field is left empty; the list decides whether there is a row to remove.
   */
  removeResponseOption: () => void;
  isPlaceholder: boolean;
}

export function ResponseOptionRow({ responseOption, isPlaceholder, ...props }: Props) {
  const t = useText("formativeAssessment");
  const { id, value, isCorrect } = responseOption;
  // The list doesn't count the placeholder among its sortable ids, so sorting has to be off for
  // it.
  const { placeRef, row, handle, isDragging } = useSortable(id, { disabled: isPlaceholder });

  return (
    <div
      ref={placeRef}
      data-testid={isPlaceholder ? ":add-response-option" : ":response-option-row"}
      className={joinClasses(styles.row, isDragging && styles.dragged)}
    >
      <div {...row}>
        <TextField
          fullWidth
          aria-label={props.accessibilityLabel}
          placeholder={
            isPlaceholder ? t("formativeAssessment:editQuestionModalNewResponsePlaceholder") : undefined
          }
          value={value}
          onChange={({ target }) => props.onChange(target.value)}
          onBlur={() => {
            // Waits until the field loses focus, so that a teacher can clear an option and type
            // another text in its place. Spaces alone count as empty.
            if (!value.trim()) props.removeResponseOption();
          }}
          startAdornment={
            <IconButton
              size="small"
              testId=":response-option-correctness-button"
              color={isCorrect ? "primary" : "default"}
              disabled={props.correctnessDisabled}
              aria-label={
                isCorrect
                  ? t("formativeAssessment:editQuestionModalResponseCorrectLabel")
                  : t("formativeAssessment:editQuestionModalResponseIncorrectLabel")
              }
              onClick={props.toggleCorrectness}
            >
              <CorrectnessMark isCorrect={isCorrect} />
            </IconButton>
          }
          endAdornment={
            !isPlaceholder && (
              <IconButton
                {...handle}
                size="small"
                testId=":reorder-response"
                aria-label={t("formativeAssessment:editQuestionModalReorderResponse")}
                className={styles.handle}
              >
                <Reorder />
              </IconButton>
            )
          }
        />
      </div>
    </div>
  );
}

/**
 * Also used on the cards of suggested questions, where it can't be pressed. In a row the button
 * around it carries the label that says which state is meant.
 */
export function CorrectnessMark({ isCorrect }: { isCorrect: boolean }) {
  return isCorrect ? <CheckCircle /> : <span className={styles.unmarked} />;
}
