import { findText } from "../../strings";
import { CircularProgress } from "../core/circular_progress";
import { View } from "../layout/view";

export interface FullScreenSpinnerProps {
  /** What the app waits for: for whoever reads the code. */
  debugMessage?: string;
}

export function FullScreenSpinner({ debugMessage }: FullScreenSpinnerProps) {
  return (
    <View style={{ position: "fixed", inset: 0, alignItems: "center", justifyContent: "center" }}>
      {/* The texts may still be on their way. */}
      <CircularProgress debugMessage={debugMessage} aria-label={findText("common:loadingEllipses")} />
    </View>
  );
}
