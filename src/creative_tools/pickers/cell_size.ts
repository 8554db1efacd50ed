import { getBestVariantForSize, type SizeClass } from "../../design/layout/size_class";

const LARGEST = { small: 100, medium: 120, large: 200 };

/** The side of a cell of which some rows and a half fit into the height: the half row shows that there are more. */
export function cellSize(height: number, size: SizeClass): number {
  const largest = getBestVariantForSize(LARGEST, size)!;
  return height / (0.5 + Math.max(0, Math.ceil(height / largest - 0.5)));
}
