import type { ReactNode } from "react";
import { ShortNames } from "../../console/elements/short_names";
import type { ClassSummary } from "../../core/records/account";
import { wholeName, type Names } from "../../core/shared/names";
import { Link } from "../../design/core/link";
import styles from "./cells.module.css";

interface PersonCellProps {
  name: string;
  /** Leads there, or opens something. */
  href?: string;
  onClick?: () => void;
  /** "_blank" where somebody is in the middle of something. */
  target?: "_blank";
  children?: ReactNode;
}

export function PersonCell({ name, children, ...way }: PersonCellProps) {
  return (
    <div className={styles.cell}>
      <Link {...way}>
        <span dir="auto">{name}</span>
      </Link>
      <span className={styles.details}>{children}</span>
    </div>
  );
}

/** The first three, each with a way there. */
export function ClassLinks({
  classes,
  target,
}: { classes: readonly ClassSummary[] } & Pick<PersonCellProps, "target">) {
  return (
    <span className={styles.links}>
      <ShortNames
        names={classes.map(({ name = "" }) => name)}
        most={3}
        title="Current Classes"
        draw={(name, place) => (
          <Link href={`#/class/${encodeURIComponent(classes[place]!.class_id)}`} target={target}>
            {name}
          </Link>
        )}
      />
    </span>
  );
}

/** What the school calls a teacher or family member. */
export function accountName(account: Partial<Names> & { display_name?: string }): string {
  return wholeName(account) || (account.display_name ?? "");
}
