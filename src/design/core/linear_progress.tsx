import { joinClasses } from "./palette";
import styles from "./linear_progress.module.css";

export interface LinearProgressProps {
  /** How far it is, from 0 to 100. Without it the bar wanders. */
  value?: number;
  className?: string;
  "aria-label"?: string;
}

export function LinearProgress({ value, className, ...props }: LinearProgressProps) {
  return (
    <progress
      {...props}
      value={value}
      max={100}
      className={joinClasses(styles.progress, value === undefined && styles.wandering, className)}
    />
  );
}
