import { CircularProgress } from "../../design/core/circular_progress";
import { useText } from "../../strings";
import styles from "./making.module.css";

/** In the middle of a step that isn't ready. */
export function Waiting({ children }: { children?: string }) {
  const t = useText();
  return (
    <output className={styles.waiting}>
      <CircularProgress aria-label={children ? undefined : t("common:loadingEllipses")} />
      {children}
    </output>
  );
}
