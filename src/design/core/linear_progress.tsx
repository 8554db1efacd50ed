import { useText } from "../../strings";
import { joinClasses } from "./join_classes";
import styles from "./linear_progress.module.css";

interface LinearProgressProps {
  /** How far it is, from 0 to 100. Without it the bar wanders. */
  value?: number;
  className?: string;
  "aria-label"?: string;
}

export function LinearProgress({ value, className, ...props }: LinearProgressProps) {
  const t = useText();
  return (
    <progress
      aria-label={t("common:loadingEllipses")}
      {...props}
      value={value}
      max={100}
      className={joinClasses(styles.progress, value === undefined && styles.wandering, className)}
    />
  );
}
