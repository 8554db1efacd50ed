import { useMemo, useState, type ReactNode } from "react";
import { MeasuredView } from "./measured_view";
import { layoutSizeOf, SizeClassContext } from "./size_class";
import { StyleSheet, type StyleProp } from "./style_sheet";
import type { MeasuredDimensions } from "./use_measure";

interface LayoutSizeProviderProps {
  style?: StyleProp;
  /** Height that the layout has besides the measured box. */
  aspectRatioHeightOffset?: number;
  children: ReactNode;
}

/** Fills its parent and tells everything inside how much room there is. */
export function LayoutSizeProvider({ style, aspectRatioHeightOffset, children }: LayoutSizeProviderProps) {
  const [layout, setLayout] = useState<MeasuredDimensions>();
  const size = useMemo(
    () => layout && layoutSizeOf(layout.width, layout.height, aspectRatioHeightOffset),
    [layout, aspectRatioHeightOffset],
  );
  return (
    <MeasuredView style={[StyleSheet.absoluteFill, style]} onMeasure={setLayout}>
      {size && <SizeClassContext value={size}>{children}</SizeClassContext>}
    </MeasuredView>
  );
}
