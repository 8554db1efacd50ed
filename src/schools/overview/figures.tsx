/*
 * Shows amounts as a description list, each with the wording that fits its number.
 */
import { formatAmount } from "../../strings";
import styles from "./overview.module.css";

interface FiguresProps {
  figures: readonly (readonly [value: number, one: string, many: string])[];
  note?: string;
}

/**
 * `one` doubles as the React key, so it must differ between figures; 0 takes `many`.
 */
export function Figures({ figures, note }: FiguresProps) {
  return (
    <dl className={styles.figures}>
      {figures.map(([value, one, many]) => (
        <div key={one}>
          <dd>{formatAmount(value)}</dd>
          <dt>
            {value === 1 ? one : many}
            {note && <small>{note}</small>}
          </dt>
        </div>
      ))}
    </dl>
  );
}
