import type { CSSProperties } from "react";
import { joinClasses } from "../core/join_classes";
import styles from "./lined_paper.module.css";
import { Linkify } from "./linkify";

interface LinedPaperProps {
  text?: string | null;
  /** Lets a long text scroll on its paper. */
  scrollable?: boolean;
  /** For small pictures of a note, where a press opens the note. */
  disableLinks?: boolean;
  style?: CSSProperties;
  className?: string;
  testId?: string;
}

export function LinedPaper({ text, scrollable, disableLinks, style, className, testId }: LinedPaperProps) {
  return (
    <div data-testid={testId} className={joinClasses(styles.paper, className)} style={style}>
      <div
        // eslint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the arrow keys scroll it
        tabIndex={scrollable ? 0 : undefined}
        className={joinClasses(styles.ruling, scrollable && styles.scrollable)}
      >
        <p dir="auto" className={styles.text}>
          <Linkify areLinksActive={!disableLinks} className={disableLinks ? styles.unfollowable : undefined}>
            {text}
          </Linkify>
        </p>
      </div>
    </div>
  );
}
