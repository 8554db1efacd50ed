/*
 * Wraps a `View` whose box is measured, and passes each new measurement to `onMeasure` and to
 * children given as a function.
 */
import { useImperativeHandle, useRef, useState, type ReactNode } from "react";
import { useMeasure, type MeasuredDimensions } from "./use_measure";
import { View, type ViewProps } from "./view";

export interface MeasuredViewProps extends Omit<ViewProps, "children"> {
  onMeasure?: (dimensions: MeasuredDimensions) => void;
  /** A function is drawn once there is a measurement. */
  children?: ReactNode | ((dimensions: MeasuredDimensions) => ReactNode);
}

export function MeasuredView({ onMeasure, children, ref, ...props }: MeasuredViewProps) {
  const element = useRef<HTMLDivElement>(null);
  const [dimensions, setDimensions] = useState<MeasuredDimensions>();
  // The measuring needs a ref of its own, so the caller's `ref` is handed the same element here.
  useImperativeHandle(ref, () => element.current!);
  useMeasure(element, (measured) => {
    // Plain children don't depend on the box, so no state is set and no extra drawing follows.
    if (typeof children === "function") setDimensions(measured);
    onMeasure?.(measured);
  });
  return (
    <View {...props} ref={element}>
      {typeof children === "function" ? dimensions && children(dimensions) : children}
    </View>
  );
}
