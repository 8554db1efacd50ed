import { joinClasses } from "../core/join_classes";
import styles from "./short_list.module.css";

interface ShortListProps {
  entries: readonly string[];
  /** Of a longer list only so many are shown, and how many more there are. */
  most?: number;
  className?: string;
}

/** For alerts about many at once. */
export function ShortList({ entries, most = entries.length, className }: ShortListProps) {
  const left = entries.length - most;
  return (
    <ul className={joinClasses(styles.list, className)}>
      {entries.slice(0, most).map((entry, place) => (
        // eslint-disable-next-line react/no-array-index-key -- the list stays as it is
        <li key={place}>{left > 0 && place === most - 1 ? `${entry} and ${left} more` : entry}</li>
      ))}
    </ul>
  );
}
