import type { CanvasSceneData } from "../../canvas";

export interface Size {
  width: number;
  height: number;
}

export interface Area extends Size {
  x: number;
  y: number;
}

/** The page on screen. One with a fixed shape lies on the desk like a card. */
export interface PageDimensions extends Size {
  margin?: number;
  inset?: { x: number; y: number };
}

const CARD_MARGIN = 16;

/** Width over height; 0 lets the page fill the area. */
export function fixedRatioOf(page: CanvasSceneData | undefined, behavior: unknown): number {
  const isHeeded = behavior === "respectItem" || behavior === "editable";
  const ratio = page?.kivoraPageSettings?.fixedAspectRatio ?? 0;
  return isHeeded && ratio > 0 ? ratio : 0;
}

export function fitPage<Content extends Size>(content: Content, ratio: number): Content & PageDimensions {
  if (!ratio) return content;
  const [width, height] = [content.width - 2 * CARD_MARGIN, content.height - 2 * CARD_MARGIN];
  const page = width / height < ratio ? { width, height: width / ratio } : { width: height * ratio, height };
  return {
    ...content,
    ...page,
    margin: CARD_MARGIN,
    inset: { x: (content.width - page.width) / 2, y: (content.height - page.height) / 2 },
  };
}

/** The part of the page that no tools cover. `uncovered` is that of the whole area, `content` what the page has of it. */
export function freeCanvasArea(uncovered: Area, content: Area, page: PageDimensions): Area {
  const free = within(content, uncovered);
  const { inset } = page;
  if (!inset) return free;
  const right = content.width - free.width - free.x;
  const area = { x: 0, y: 0, width: page.width, height: page.height };
  if (inset.x < free.x) {
    area.x = free.x;
    area.width -= free.x;
  }
  if (inset.x < right) area.width -= right;
  const bottom = content.height - free.height - free.y;
  if (inset.y < free.y) {
    area.y = free.y;
    area.height -= free.y;
  }
  if (inset.y < bottom) area.height -= bottom;
  return area;
}

function within(content: Area, { x, y, width, height }: Area): Area {
  const left = Math.max(x - content.x, 0);
  const right = Math.min(x + width - content.x, content.width);
  return { x: left, y, width: right - left, height };
}
