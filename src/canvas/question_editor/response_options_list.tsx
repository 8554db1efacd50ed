/*
 * Lets a teacher write, mark, reorder and remove the options of a question. The question holds
 * only texts, so the rows with their ids live in state here, and each change goes both into the
 * rows and, through withRows, to the caller. If the question comes back changed by something else,
 * such as another type or a suggestion, the rows are built anew.
 */
import { useState } from "react";
import { moveEntry, Sortable } from "../../design/inputs/sortable";
import { useText } from "../../strings";
import type { Question } from "../questions/question";
import { getMaxResponseOptions } from "../questions/validate_question";
import { ResponseOptionRow } from "./response_option_row";
import { areOutdated, emptyRow, rowsOf, withRows, type ResponseRow } from "./response_rows";

interface Props {
  question: Question;
  onUpdateQuestion: (question: Question) => void;
}

/** The options to answer with. An empty row at the end takes the next one. */
export function ResponseOptionsList({ question, onUpdateQuestion }: Props) {
  const t = useText("formativeAssessment");
  const [rows, setRows] = useState(() => rowsOf(question));
  const [placeholder, setPlaceholder] = useState(emptyRow);
  // Setting state while rendering makes React render again before the old rows are shown. It must
  // settle: rowsOf has to give rows that areOutdated accepts.
  if (areOutdated(rows, question)) setRows(rowsOf(question));

  const labelOf = (index: number) =>
    t("formativeAssessment:editQuestionModalResponseLabel", { index: index + 1 });
  // Both have to change together. Otherwise the rows would look outdated and get new ids, and the
  // field being typed in would lose its focus.
  const update = (changed: ResponseRow[]) => {
    setRows(changed);
    onUpdateQuestion(withRows(question, changed));
  };

  // At the maximum there is no empty row; removing an option brings it back.
  const shownRows = rows.length < getMaxResponseOptions(question) ? [...rows, placeholder] : rows;
  return (
    <Sortable
      ids={rows.map(({ id }) => id)}
      onMove={(from, to) => update(moveEntry(rows, from, to))}
      nameOf={labelOf}
      instructions={t("formativeAssessment:editQuestionModalReorderResponse")}
    >
      <div>
        {shownRows.map((row, index) => {
          const isPlaceholder = index === rows.length;
          const change = (fields: Partial<ResponseRow>) => {
            // For the placeholder, index is rows.length, so this appends it. It keeps its id as
            // key, and with it the focus.
            update([...rows.slice(0, index), { ...row, ...fields }, ...rows.slice(index + 1)]);
            // It has become a row like the others.
            if (isPlaceholder) setPlaceholder(emptyRow());
          };
          return (
            <ResponseOptionRow
              key={row.id}
              accessibilityLabel={labelOf(index)}
              responseOption={row}
              isPlaceholder={isPlaceholder}
              correctnessDisabled={question.questionType === "poll"}
              onChange={(value) => change({ value })}
              toggleCorrectness={() => {
                // Marking the placeholder would add an option without text.
                if (!isPlaceholder) change({ isCorrect: !row.isCorrect });
              }}
              removeResponseOption={() => {
                if (!isPlaceholder) update(rows.toSpliced(index, 1));
              }}
            />
          );
        })}
      </div>
    </Sortable>
  );
}
