import type { CSSProperties } from "react";
import { joinClasses } from "./join_classes";
import styles from "./skeleton.module.css";

interface SkeletonProps {
  /** "text" is as high as a line of the text around it. */
  variant?: "text" | "circle" | "rect";
  width?: number | string;
  height?: number | string;
  /** False stands still. */
  animation?: "wave" | false;
  style?: CSSProperties;
}

/** Holds the place of something that is on its way. */
export function Skeleton({ variant = "text", width, height, animation = "wave", style }: SkeletonProps) {
  return (
    <span
      aria-hidden
      className={joinClasses(styles.skeleton, styles[variant], animation && styles.wave)}
      style={{ width, height, ...style }}
    />
  );
}
