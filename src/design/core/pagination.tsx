/*
 * Draws the arrows and page numbers from `count` and `page` alone. It keeps no state: a press
 * calls `onChange`, and the parent has to hand the new `page` back.
 */
import { Left } from "../icons/left";
import { Right } from "../icons/right";
import { ButtonBase } from "./button_base";
import { joinClasses } from "./join_classes";
import styles from "./pagination.module.css";

interface PaginationProps {
  /** How many pages there are. */
  count: number;
  /** From 1. */
  page: number;
  onChange: (page: number) => void;
  "aria-label"?: string;
}

/** The first and last page, and the current one with its neighbours. */
export function Pagination({ count, page, onChange, ...props }: PaginationProps) {
  // With `count` 10 and `page` 5 this leaves 1, 4, 5, 6, 10. The order stays ascending, so a step
  // of more than 1 shows where pages are left out: 1 … 4 5 6 … 10.
  const pages = Array.from({ length: count }, (_, index) => index + 1).filter(
    (each) => each === 1 || each === count || Math.abs(each - page) <= 1,
  );
  // Serves arrows and numbers alike. On page 1 the left arrow aims at 0 and is disabled, as is the
  // right one at `count` + 1.
  const go = (to: number, label = `Page ${to}`) => ({
    onClick: () => onChange(to),
    disabled: to < 1 || to > count,
    "aria-label": label,
  });
  return (
    <nav {...props} className={styles.pagination}>
      <ButtonBase {...go(page - 1, "Previous Page")} className={styles.arrow}>
        <Left size={20} />
      </ButtonBase>
      {pages.map((each, index) => (
        <span key={each} className={styles.place}>
          {index > 0 && each - pages[index - 1] > 1 && "…"}
          <ButtonBase
            {...go(each)}
            aria-current={each === page ? "page" : undefined}
            className={joinClasses(styles.page, each === page && styles.current)}
          >
            {each}
          </ButtonBase>
        </span>
      ))}
      <ButtonBase {...go(page + 1, "Next Page")} className={styles.arrow}>
        <Right size={20} />
      </ButtonBase>
    </nav>
  );
}
