import { useDndContext, useDraggable, useDroppable } from "@dnd-kit/core";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { CheckCircle } from "../../design/icons/check_circle";
import { Reorder } from "../../design/icons/reorder";
import { useText } from "../../strings";
import styles from "./question_editor.module.css";
import type { ResponseRow } from "./response_rows";

interface Props {
  /** The ids of all rows in their order. */
  rowIds: readonly string[];
  index: number;
  accessibilityLabel: string;
  responseOption: ResponseRow;
  onChange: (text: string) => void;
  toggleCorrectness: () => void;
  correctnessDisabled: boolean;
  removeResponseOption: () => void;
  isPlaceholder: boolean;
}

export function ResponseOptionRow({ rowIds, index, responseOption, isPlaceholder, ...props }: Props) {
  const t = useText("formativeAssessment");
  const { id, value, isCorrect } = responseOption;
  const { setNodeRef: setDropTarget } = useDroppable({ id, disabled: isPlaceholder });
  const drag = useDraggable({ id, disabled: isPlaceholder });
  const y = useShift(rowIds, index, drag.transform?.y);

  return (
    <div
      ref={setDropTarget}
      data-testid={isPlaceholder ? ":add-response-option" : ":response-option-row"}
      className={joinClasses(styles.row, drag.isDragging && styles.dragged)}
    >
      <div ref={drag.setNodeRef} style={y ? { transform: `translateY(${y}px)` } : undefined}>
        <TextField
          fullWidth
          aria-label={props.accessibilityLabel}
          placeholder={
            isPlaceholder ? t("formativeAssessment:editQuestionModalNewResponsePlaceholder") : undefined
          }
          value={value}
          onChange={({ target }) => props.onChange(target.value)}
          onBlur={() => {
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
                {...drag.attributes}
                {...(drag.listeners as object)}
                ref={drag.setActivatorNodeRef}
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

export function CorrectnessMark({ isCorrect }: { isCorrect: boolean }) {
  return isCorrect ? <CheckCircle /> : <span className={styles.unmarked} />;
}

/** While a row is dragged, those that it passes make room for it. */
function useShift(rowIds: readonly string[], index: number, ownShift: number | undefined): number {
  const { active, over } = useDndContext();
  if (ownShift !== undefined || !active || !over) return ownShift ?? 0;
  const from = rowIds.indexOf(String(active.id));
  const to = rowIds.indexOf(String(over.id));
  const pitch = over.rect.height;
  if (from < index && index <= to) return -pitch;
  return to <= index && index < from ? pitch : 0;
}
