import { getBestVariantForSize, type SizeClass } from "../../design/layout/size_class";
import { THUMBNAIL_HEIGHT, THUMBNAIL_WIDTH } from "../../canvas";

export interface DrawerSizes {
  width: number;
  height: number;
  margin: number;
}

const THUMBNAILS = {
  small: { width: 60, height: 45, margin: 5 },
  medium: { width: THUMBNAIL_WIDTH, height: THUMBNAIL_HEIGHT, margin: 10 },
};

export function thumbnailSizes(size: SizeClass): DrawerSizes {
  return getBestVariantForSize(THUMBNAILS, size)!;
}

/** With the lines at both sides. */
export function drawerWidth({ width, margin }: DrawerSizes): number {
  return width + 2 * margin + 2;
}

/** From the top of one thumbnail to that of the next. */
export function rowHeight({ height, margin }: DrawerSizes): number {
  return height + 2 * margin + 2;
}
