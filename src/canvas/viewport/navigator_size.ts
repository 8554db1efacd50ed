import { fromHeight, fromWidth, type SizeClass } from "../../design/layout/size_class";
import type { CanvasDimensions } from "./canvas_viewport_manager";

/** The small map is a little higher than wide. */
const MAP_SIZES: Record<SizeClass, CanvasDimensions> = {
  xsmall: { width: 100, height: 100 },
  small: { width: 120, height: 127 },
  medium: { width: 130, height: 130 },
  large: { width: 152, height: 152 },
  xlarge: { width: 160, height: 160 },
};

/** The map has the shape of the canvas. */
export function navigatorSize({ width, height }: CanvasDimensions): CanvasDimensions {
  const aspect = width && height ? width / height : 1;
  if (aspect >= 1) {
    const map = MAP_SIZES[fromWidth(width - 1)];
    return { width: map.width, height: map.width / aspect };
  }
  const map = MAP_SIZES[fromHeight(height)];
  return { width: map.height * aspect, height: map.height };
}
