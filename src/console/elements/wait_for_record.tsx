import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { pageNotices } from "../alerts/page_notices";
import { router } from "../router/console_router";
import styles from "./show.module.css";

/**
 * In place of what a screen can't draw without a class, school or district. When that doesn't come, the top of the page
 * says why and offers another try, and nothing turns here.
 */
export const WaitForRecord = observer(function WaitForRecord({ bring }: { bring: () => void }) {
  const isRefused = pageNotices.tryAgain !== null;
  const begin = useEffectEvent(bring);
  // A move within the screen takes the notice away. One to another screen does so, too, and would find it there again.
  const isWanted = !isRefused && !router.isOpening;
  useEffect(() => {
    if (isWanted) begin();
  }, [isWanted]);
  return !isRefused && <CircularProgress className={styles.waiting} aria-label="Loading" />;
});
