/*
 * Centres a circular progress indicator over the whole window and hands `debugMessage` on to it.
 */
import { CircularProgress } from "../design/core/circular_progress";

export function FullScreenSpinner({ debugMessage }: { debugMessage: string }) {
  return (
    <div style={{ position: "fixed", inset: 0, display: "grid", placeItems: "center" }}>
      <CircularProgress debugMessage={debugMessage} />
    </div>
  );
}
