import { useText } from "../../strings";
import { CircularProgress } from "../core/circular_progress";
import { Dialog } from "../core/dialog";
import styles from "./fixed_dialogs.module.css";

/** Covers the page while a request runs: mount it then, and only then. */
export function OverlayLoadingModal() {
  const text = useText()("common:loadingEllipses");
  return (
    <Dialog open maxWidth={false} paperClassName={styles.loading} aria-label={text}>
      <CircularProgress aria-label={text} />
    </Dialog>
  );
}
