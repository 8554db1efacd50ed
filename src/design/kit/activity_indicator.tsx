/*
 * Draws a spinner sized by name or by number; a given colour is set on the span around it and
 * inherited, and without one the spinner is primary.
 */
import { findText } from "../../strings";
import { CircularProgress } from "../core/circular_progress";

interface ActivityIndicatorProps {
  size?: "small" | "large" | number;
  color?: string;
}

const SIZES = { small: 20, large: 36 };

export function ActivityIndicator({ size = "small", color }: ActivityIndicatorProps) {
  return (
    <span style={{ display: "inline-flex", color }}>
      <CircularProgress
        size={typeof size === "number" ? size : SIZES[size]}
        color={color ? "inherit" : "primary"}
        aria-label={findText("common:loadingEllipses")}
      />
    </span>
  );
}
