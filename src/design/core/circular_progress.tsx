import { useText } from "../../strings";
import { joinClasses } from "./join_classes";
import styles from "./circular_progress.module.css";

interface CircularProgressProps {
  /** How far it is, from 0 to 100. Without it the ring turns. */
  value?: number;
  size?: number | string;
  thickness?: number;
  /** Inside a button, the colour of its words. */
  color?: "primary" | "inherit";
  className?: string;
  /** What goes on; "Loading..." unless told otherwise. */
  "aria-label"?: string;
  /** For one beside words that say the same. */
  "aria-hidden"?: boolean;
}

export function CircularProgress({
  value,
  size = 40,
  thickness = 4,
  color = "primary",
  className,
  ...props
}: CircularProgressProps) {
  const t = useText();
  const radius = 20 - thickness / 2;
  return (
    <svg
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- browsers draw <progress> as a bar
      role="progressbar"
      aria-label={props["aria-label"] ?? t("common:loadingEllipses")}
      aria-hidden={props["aria-hidden"]}
      aria-valuenow={value}
      viewBox="0 0 40 40"
      width={size}
      height={size}
      fill="none"
      stroke="currentColor"
      strokeWidth={thickness}
      strokeLinecap="round"
      className={joinClasses(styles[color], value === undefined && styles.turning, className)}
    >
      <circle cx={20} cy={20} r={radius} className={styles.track} />
      <circle
        cx={20}
        cy={20}
        r={radius}
        pathLength={100}
        strokeDasharray={`${value ?? 35} 100`}
        transform="rotate(-90 20 20)"
      />
    </svg>
  );
}
