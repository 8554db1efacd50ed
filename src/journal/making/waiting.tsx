import { CircularProgress } from "../../design/core/circular_progress";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { useText } from "../../strings";
import styles from "./making.module.css";

/** In the middle of a step that isn't ready; with words, such as "Saving...", of one that somebody has finished. */
export function Waiting({ children }: { children?: string }) {
  const t = useText();
  useWorkInDialog(Boolean(children));
  return (
    <output className={styles.waiting}>
      <CircularProgress aria-label={children ? undefined : t("common:loadingEllipses")} />
      {children}
    </output>
  );
}
