import {
  closestCenter,
  DndContext,
  KeyboardCode,
  KeyboardSensor,
  PointerSensor,
  useSensor,
  useSensors,
  type KeyboardCoordinateGetter,
  type UniqueIdentifier,
} from "@dnd-kit/core";
import { useContext, useState } from "react";
import { moveEntry } from "../../design/inputs/sortable_list";
import { OverlayContainer } from "../../design/overlays/modal";
import { useText } from "../../strings";
import type { Question } from "../questions/question";
import { getMaxResponseOptions } from "../questions/validate_question";
import styles from "./question_editor.module.css";
import { ResponseOptionRow } from "./response_option_row";
import { areOutdated, emptyRow, rowsOf, withRows, type ResponseRow } from "./response_rows";

interface Props {
  question: Question;
  onUpdateQuestion: (question: Question) => void;
}

/** From the top of one row to that of the next, in pixels. */
const ROW_PITCH = 56;

const stepByRows: KeyboardCoordinateGetter = ({ code }, { currentCoordinates: { x, y } }) => {
  const step = { [KeyboardCode.Up]: -ROW_PITCH, [KeyboardCode.Down]: ROW_PITCH }[code];
  return step === undefined ? undefined : { x, y: y + step };
};

/** The options to answer with. An empty row at the end takes the next one. */
export function ResponseOptionsList({ question, onUpdateQuestion }: Props) {
  const t = useText("formativeAssessment");
  const [rows, setRows] = useState(() => rowsOf(question));
  const [placeholder, setPlaceholder] = useState(emptyRow);
  if (areOutdated(rows, question)) setRows(rowsOf(question));

  const sensors = useSensors(
    useSensor(PointerSensor),
    useSensor(KeyboardSensor, { coordinateGetter: stepByRows }),
  );
  const indexOf = (item: { id: UniqueIdentifier } | null) => rows.findIndex(({ id }) => id === item?.id);
  const labelOf = (index: number) =>
    t("formativeAssessment:editQuestionModalResponseLabel", { index: index + 1 });
  const update = (changed: ResponseRow[]) => {
    setRows(changed);
    onUpdateQuestion(withRows(question, changed));
  };

  const shownRows = rows.length < getMaxResponseOptions(question) ? [...rows, placeholder] : rows;
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      modifiers={[({ transform }) => ({ ...transform, x: 0 })]}
      accessibility={{
        // What lies outside of a dialog isn't read.
        container: useContext(OverlayContainer),
        screenReaderInstructions: { draggable: t("formativeAssessment:editQuestionModalReorderResponse") },
        announcements: {
          onDragStart: ({ active }) => labelOf(indexOf(active)),
          onDragOver: ({ over }) => labelOf(indexOf(over)),
          onDragEnd: ({ over }) => labelOf(indexOf(over)),
          onDragCancel: ({ active }) => labelOf(indexOf(active)),
        },
      }}
      onDragEnd={({ active, over }) => {
        const [from, to] = [indexOf(active), indexOf(over)];
        if (from !== to && to >= 0) update(moveEntry(rows, from, to));
      }}
    >
      <div className={styles.rows}>
        {shownRows.map((row, index) => {
          const isPlaceholder = index === rows.length;
          const change = (fields: Partial<ResponseRow>) => {
            update([...rows.slice(0, index), { ...row, ...fields }, ...rows.slice(index + 1)]);
            // It has become a row like the others.
            if (isPlaceholder) setPlaceholder(emptyRow());
          };
          return (
            <ResponseOptionRow
              key={row.id}
              rowIds={rows.map(({ id }) => id)}
              index={index}
              accessibilityLabel={labelOf(index)}
              responseOption={row}
              isPlaceholder={isPlaceholder}
              correctnessDisabled={question.questionType === "poll"}
              onChange={(value) => change({ value })}
              toggleCorrectness={() => {
                if (!isPlaceholder) change({ isCorrect: !row.isCorrect });
              }}
              removeResponseOption={() => {
                if (!isPlaceholder) update(rows.toSpliced(index, 1));
              }}
            />
          );
        })}
      </div>
    </DndContext>
  );
}
