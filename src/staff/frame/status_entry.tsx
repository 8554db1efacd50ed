import styles from "./tool.module.css";

interface StatusEntryProps {
  name: string;
  id: string;
  lines: readonly string[];
}

/** Of a school or district in which work goes on. */
export function StatusEntry({ name, id, lines }: StatusEntryProps) {
  return (
    <div className={styles.record}>
      <strong>
        <bdi>{name}</bdi> ({id}):
      </strong>
      {lines.map((line) => (
        <div key={line}>-- {line}</div>
      ))}
    </div>
  );
}
