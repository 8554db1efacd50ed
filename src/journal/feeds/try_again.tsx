import { Button } from "../../design/core/button";
import styles from "./post_list.module.css";

/** In place of what didn't come. Whoever waited for it has been told why. */
export function TryAgain({ onClick }: { onClick: () => unknown }) {
  return (
    <Button variant="outlined" className={styles.waiting} onClick={() => void onClick()}>
      Try Again
    </Button>
  );
}
