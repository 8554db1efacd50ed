import type { ReactNode } from "react";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import styles from "./empty_state.module.css";

interface EmptyStateProps {
  picture?: string;
  testId?: string;
  /** What there is nothing of. */
  children: ReactNode;
}

/** Stands where there would be posts. */
export function EmptyState({
  picture = IMAGE_PATHS.EMPTY_STATES.journal,
  testId,
  children,
}: EmptyStateProps) {
  return (
    <div className={styles.empty}>
      <img src={picture} alt="" data-testid={testId} className={styles.picture} />
      {children}
    </div>
  );
}
