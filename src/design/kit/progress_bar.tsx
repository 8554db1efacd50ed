import { StyleSheet, type StyleProp } from "../layout/style_sheet";
import { View } from "../layout/view";

interface ProgressBarProps {
  /** From 0 to 1. */
  progress: number;
  progressColor: string;
  fillColor: string;
  style?: StyleProp;
  /** Names it to screen readers; without a name it is decoration. */
  accessibilityLabel?: string;
}

const styles = StyleSheet.create({
  bar: { position: "absolute", insetInline: 0, bottom: 0, flexDirection: "row", height: 6 },
});

/** A line along the bottom of its parent. */
export function ProgressBar({
  progress,
  progressColor,
  fillColor,
  style,
  accessibilityLabel,
}: ProgressBarProps) {
  return (
    <View
      accessibilityRole={accessibilityLabel && "progressbar"}
      accessibilityLabel={accessibilityLabel}
      aria-valuenow={accessibilityLabel ? Math.round(progress * 100) : undefined}
      style={[styles.bar, style]}
    >
      <View style={{ flex: progress, backgroundColor: progressColor }} />
      <View style={{ flex: 1 - progress, backgroundColor: fillColor }} />
    </View>
  );
}
