import { useText } from "../../strings";
import { joinClasses } from "./join_classes";
import styles from "./circular_progress.module.css";

interface CircularProgressProps {
  size?: number | string;
  /** Inside a button, the colour of its words. */
  color?: "primary" | "inherit";
  className?: string;
  /** What goes on; "Loading..." unless told otherwise. */
  "aria-label"?: string;
  /** For one beside words that say the same. */
  "aria-hidden"?: boolean;
}

const THICKNESS = 4;
const RADIUS = 20 - THICKNESS / 2;

/** Turns until something has come. How far it is shows a `LinearProgress`. */
export function CircularProgress({
  size = 40,
  color = "primary",
  className,
  ...props
}: CircularProgressProps) {
  const t = useText();
  return (
    <svg
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- browsers draw <progress> as a bar
      role="progressbar"
      aria-label={props["aria-label"] ?? t("common:loadingEllipses")}
      aria-hidden={props["aria-hidden"]}
      viewBox="0 0 40 40"
      width={size}
      height={size}
      fill="none"
      stroke="currentColor"
      strokeWidth={THICKNESS}
      strokeLinecap="round"
      className={joinClasses(styles[color], styles.turning, className)}
    >
      <circle cx={20} cy={20} r={RADIUS} className={styles.track} />
      <circle
        cx={20}
        cy={20}
        r={RADIUS}
        pathLength={100}
        strokeDasharray="35 100"
        transform="rotate(-90 20 20)"
      />
    </svg>
  );
}
