import type { CanvasSceneData } from "../page_format/canvas_scene_data";

export interface Dimensions {
  width: number;
  height: number;
}

const NEW_PAGE_SIDE = 1024;

/** The size in which a page is shown in a box, in pixels, and how many of them a page unit takes. */
export function fitPreview(page: CanvasSceneData, box: Dimensions): Dimensions & { scale: number } {
  const { width, height, isWholePicture } = measurePage(page);
  const scales = [box.width / width, box.height / height];
  // A lone picture is shown whole; other pages fill the box.
  const scale = isWholePicture ? Math.min(...scales) : Math.max(...scales);
  return { width: width * scale, height: height * scale, scale };
}

function measurePage({ width, height, objects }: CanvasSceneData): Dimensions & { isWholePicture: boolean } {
  if (width && height) {
    // Someone who saves while zoomed in saves the size of what they see. The page goes as far as its marker.
    const marker = objects.find((object) => object.kivoraImplicitBounds);
    const hidden = Math.max(1, (marker?.width ?? 0) / width, (marker?.height ?? 0) / height);
    return { width: width * hidden, height: height * hidden, isWholePicture: false };
  }
  const [first, ...others] = objects;
  const isWholePicture =
    others.length === 0 && first?.type === "image" && Boolean(first.width && first.height);
  return isWholePicture
    ? { width: first.width!, height: first.height!, isWholePicture }
    : { width: NEW_PAGE_SIDE, height: NEW_PAGE_SIDE, isWholePicture };
}
