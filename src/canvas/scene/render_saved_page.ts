import { StaticCanvas, type Canvas } from "fabric";
import type { CanvasSceneData } from "../page_format/canvas_scene_data";
import { buildPage, showPage } from "../page_format/page_builder";
import { CanvasViewportManager, type CanvasDimensions } from "../viewport/canvas_viewport_manager";
import { customizeCanvas } from "./canvas_customizations";
import { generateCompositeImageData } from "./composite_image";
import type { SerializedCanvasPage } from "./scene_page";

/** The picture of a page that isn't on screen, as the editor's canvas would make it at that size. */
export async function renderSavedPage(
  page: CanvasSceneData,
  { width, height }: CanvasDimensions,
): Promise<SerializedCanvasPage> {
  customizeCanvas();
  const canvas = new StaticCanvas(undefined, {
    width,
    height,
    renderOnAddRemove: false,
    enableRetinaScaling: false,
  });
  try {
    showPage(canvas, await buildPage(page));
    // Only zooming asks for the selection, which this canvas can't have.
    const viewport = new CanvasViewportManager(canvas as Canvas);
    viewport.setViewportToBounds();
    const { cropped, scale } = generateCompositeImageData(canvas, viewport);
    return {
      canvasData: cropped.imageUrl,
      objectData: page,
      width: cropped.width,
      height: cropped.height,
      scale,
    };
  } finally {
    void canvas.dispose();
  }
}
