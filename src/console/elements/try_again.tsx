import { useEffect, useEffectEvent } from "react";
import { Button } from "../../design/core/button";
import styles from "./show.module.css";

/** In place of what didn't come. Whoever waited for it has been told why, and needs no press once there is a connection. */
export function TryAgain({ onClick }: { onClick: () => unknown }) {
  const tryAgain = useEffectEvent(() => void onClick());
  useEffect(() => {
    window.addEventListener("online", tryAgain);
    return () => window.removeEventListener("online", tryAgain);
  }, []);
  return (
    <Button variant="outlined" className={styles.button} onClick={() => void onClick()}>
      Try Again
    </Button>
  );
}
