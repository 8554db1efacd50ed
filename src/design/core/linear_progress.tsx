import type { CSSProperties } from "react";
import { useText } from "../../strings";
import { joinClasses } from "./join_classes";
import styles from "./linear_progress.module.css";

interface LinearProgressProps {
  /** How far it is, from 0 to 100. Without it the bar wanders. */
  value?: number;
  /** The part that is done, and the rest. */
  colors?: readonly [done: string, rest: string];
  /** Along the bottom edge of its parent, whose words say as much. */
  isEdge?: boolean;
  className?: string;
  "aria-label"?: string;
}

export function LinearProgress({ value, colors, isEdge, className, ...props }: LinearProgressProps) {
  const t = useText();
  return (
    <progress
      aria-label={t("common:loadingEllipses")}
      aria-hidden={isEdge}
      {...props}
      value={value}
      max={100}
      className={joinClasses(
        styles.progress,
        value === undefined && styles.wandering,
        isEdge && styles.edge,
        className,
      )}
      style={colors && ({ "--done": colors[0], "--rest": colors[1] } as CSSProperties)}
    />
  );
}
