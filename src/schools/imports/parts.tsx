/*
 * Draws the plain pieces of an import by file: a button to pick it, a list that grows on request,
 * and figures under headings. The only state is how many lines the list shows.
 */
import { useState, type ReactNode } from "react";
import { Button } from "../../design/core/button";
import { FileInputButton } from "../../design/inputs/file_input_button";
import { formatAmount } from "../../strings";
import styles from "./imports.module.css";

const SHOWN_AT_FIRST = 100;

export function ChooseFile({ onChoose }: { onChoose: (file: File) => void }) {
  return (
    <FileInputButton variant="contained" acceptFormats={[]} onSelectFile={onChoose}>
      Select CSV from Computer
    </FileInputButton>
  );
}

/** A file can have as many faults as rows. */
export function Lines({ lines }: { lines: readonly ReactNode[] }) {
  // Each click shows ten times as many: 100, then 1000, then 10000. With 2500 lines the button
  // first counts 2400 more.
  const [count, setCount] = useState(SHOWN_AT_FIRST);
  return (
    <>
      <ul className={styles.lines}>
        {lines.slice(0, count).map((line, index) => (
          <li key={index} dir="auto">
            {line}
          </li>
        ))}
      </ul>
      {lines.length > count && (
        <Button color="primary" onClick={() => setCount(count * 10)}>
          Show more ({formatAmount(lines.length - count)})
        </Button>
      )}
    </>
  );
}

/** Figures beside each other. */
export function Summary({ columns }: { columns: Record<string, string[]> }) {
  // The columns stand in the order of the record's keys. A figure is its own key, so those in one
  // column must differ, as "3 new" and "3 existing" do.
  return (
    <dl className={styles.summary}>
      {Object.entries(columns).map(([title, figures]) => (
        <div key={title}>
          <dt>{title}</dt>
          {figures.map((figure) => (
            <dd key={figure}>{figure}</dd>
          ))}
        </div>
      ))}
    </dl>
  );
}
