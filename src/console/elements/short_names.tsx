import { Fragment, useState, type ReactNode } from "react";
import { Link } from "../../design/core/link";
import { Popover } from "../../design/core/popover";
import styles from "./short_names.module.css";

interface ShortNamesProps {
  names: readonly string[];
  /** Stand there; the others come on request. */
  most: number;
  /** Of the window with all of them. */
  title: string;
  /** For names that lead somewhere. */
  draw?: (name: string, place: number) => ReactNode;
}

/** "Room 3, Room 12 + 4 more" */
export function ShortNames({ names, most, title, draw = (name) => name }: ShortNamesProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      {names.slice(0, most).map((name, place) => (
        // eslint-disable-next-line react/no-array-index-key -- two may have the same name
        <Fragment key={place}>
          {place > 0 && ", "}
          {draw(name, place)}
        </Fragment>
      ))}
      {names.length > most && (
        <>
          {" "}
          <Link onClick={({ currentTarget }) => setAnchor(currentTarget)}>+ {names.length - most} more</Link>
          <Popover
            open={anchor !== null}
            anchorEl={anchor}
            onClose={() => setAnchor(null)}
            aria-label={title}
          >
            <div className={styles.names}>
              <strong>{title}</strong>
              <p>{names.join(", ")}</p>
            </div>
          </Popover>
        </>
      )}
    </>
  );
}
