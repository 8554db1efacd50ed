import { createContext, useMemo, useState, type ReactNode } from "react";
import { MeasuredView } from "./measured_view";
import { layoutSizeOf, SizeClassContext } from "./size_class";
import { StyleSheet, type StyleProp } from "./style_sheet";
import type { MeasuredDimensions } from "./use_measure";

/** The box of the nearest `LayoutSizeProvider`; without one it has no size. */
const LayoutContext = createContext<
  Omit<MeasuredDimensions, "width" | "height"> & { width: number | null; height: number | null }
>({ x: 0, y: 0, width: null, height: null, pageX: 0, pageY: 0 });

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
      {layout && size && (
        <LayoutContext value={layout}>
          <SizeClassContext value={size}>{children}</SizeClassContext>
        </LayoutContext>
      )}
    </MeasuredView>
  );
}
