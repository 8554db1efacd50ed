import type { ReactNode } from "react";
import { tell } from "../../design/dialogs/ask";
import styles from "./tool.module.css";

const MOST_ENTRIES = 50;

interface ListNotice {
  title: string;
  message: string;
  entries: readonly ReactNode[];
}

/** Tells what became of many. Of very many it shows the first ones, and how many are left out. */
export function tellList({ title, message, entries }: ListNotice): Promise<boolean> {
  const leftOut = entries.length - MOST_ENTRIES;
  return tell({
    title,
    isWide: true,
    message: (
      <>
        {message}
        <ul className={styles.entries}>
          {entries.slice(0, MOST_ENTRIES).map((entry, place) => (
            // eslint-disable-next-line react/no-array-index-key -- the list never changes
            <li key={place}>
              {entry}
              {place === MOST_ENTRIES - 1 && leftOut > 0 && ` and ${leftOut} more`}
            </li>
          ))}
        </ul>
      </>
    ),
  });
}
