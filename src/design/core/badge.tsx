/*
 * Draws its children followed by a small bubble holding a count, other content or a bare dot, and
 * leaves the bubble out when there is nothing to show.
 */
import type { ReactNode, Ref } from "react";
import styles from "./badge.module.css";
import { joinClasses } from "./join_classes";
import { paletteClass, type PaletteColor } from "./palette";

interface BadgeProps {
  /** Nothing and 0 show no bubble. */
  badgeContent?: ReactNode;
  showZero?: boolean;
  max?: number;
  color?: PaletteColor;
  /** A dot says only that there is something. */
  variant?: "standard" | "dot";
  /** For the bubble. */
  badgeClassName?: string;
  ref?: Ref<HTMLSpanElement>;
  children?: ReactNode;
}

export function Badge({
  badgeContent,
  showZero,
  max = 999,
  color = "error",
  variant = "standard",
  badgeClassName,
  ref,
  children,
}: BadgeProps) {
  const isDot = variant === "dot";
  // A dot is never empty, even without content. Otherwise 0 depends on `showZero`, while
  // undefined, null and "" hide the bubble regardless.
  const isEmpty = !isDot && (badgeContent === 0 ? !showZero : !badgeContent);
  // With the default `max`, 999 stays and 1000 becomes "999+"; a string such as "1000" is not
  // shortened.
  const content = typeof badgeContent === "number" && badgeContent > max ? `${max}+` : badgeContent;
  return (
    <span ref={ref} className={styles.badge}>
      {children}
      {!isEmpty && (
        <span
          className={joinClasses(
            styles.bubble,
            paletteClass(color),
            isDot && styles.dot,
            Boolean(children) && styles.placed,
            badgeClassName,
          )}
        >
          {!isDot && content}
        </span>
      )}
    </span>
  );
}

/** The count at a tab or a menu button. */
export function StyledBadge(props: BadgeProps) {
  // Joined after the spread, so that the caller's class adds to this one instead of replacing it.
  return <Badge {...props} badgeClassName={joinClasses(styles.styled, props.badgeClassName)} />;
}
