/*
 * Lets the reader move through numbered pages without keeping any state: the caller passes the
 * current page, and every button only reports the wanted page through onChange.
 */
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import styles from "./tagged_skills_list.module.css";

interface SkillPagerProps {
  count: number;
  /** From 1. */
  page: number;
  /** How many numbers find room. */
  most: number;
  onChange: (page: number) => void;
}

/** Neighbouring pages by number, and the ways to both ends. */
export function SkillPager({ count, page, most, onChange }: SkillPagerProps) {
  // The window is centred on the page, then pushed back from either end. With 20 pages and room
  // for 8, page 10 shows 6 to 13 and page 20 shows 13 to 20. With only 3 pages the outer maximum
  // brings the start back to 1.
  const first = Math.max(1, Math.min(page - Math.floor(most / 2), count - most + 1));
  const pages = Array.from({ length: Math.min(most, count) }, (_, index) => first + index);
  // A button is off where it would lead to the current page or outside 1 to count.
  const way = (label: string, sign: string, to: number) => (
    <ButtonBase
      aria-label={label}
      disabled={to === page || to < 1 || to > count}
      className={styles.page}
      onClick={() => onChange(to)}
    >
      {sign}
    </ButtonBase>
  );
  return (
    <nav aria-label="Pages" className={styles.pager}>
      {way("First page", "«", 1)}
      {way("Previous page", "‹", page - 1)}
      {pages.map((each) => (
        <ButtonBase
          key={each}
          aria-current={each === page ? "page" : undefined}
          className={joinClasses(styles.page, each === page && styles.current)}
          onClick={() => onChange(each)}
        >
          {each}
        </ButtonBase>
      ))}
      {way("Next page", "›", page + 1)}
      {way("Last page", "»", count)}
    </nav>
  );
}
