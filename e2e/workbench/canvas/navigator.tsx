/*
 * Shows the viewport navigator above a canvas with two colored squares. The navigator moves the
 * canvas through the viewport manager, and the manager calls `show` after each zoom or pan, which
 * renders the navigator again with the new view. Tests open the map and send the picture through
 * the functions on `window`.
 */
import { Rect } from "fabric";
import { createRoot } from "react-dom/client";
import { generateCompositeImageData } from "../../../src/canvas/scene/composite_image";
import { customizeCanvas } from "../../../src/canvas/scene/canvas_customizations";
import { KivoraCanvas } from "../../../src/canvas/scene/kivora_canvas";
import { CanvasViewportManager } from "../../../src/canvas/viewport/canvas_viewport_manager";
import { ViewportNavigator } from "../../../src/canvas/viewport/viewport_navigator";

customizeCanvas();

const dimensions = { width: 1000, height: 750 };
const canvas = new KivoraCanvas({ ...dimensions, backgroundColor: "#fffdf6" });
const manager = new CanvasViewportManager(canvas, undefined, { onZoom: show, onPan: show });
/**
 * The squares are placed by their middle, so the first reaches from -350 to -150 across.
 */
const place = { originX: "center", originY: "center", width: 200, height: 200 } as const;
canvas.add(new Rect({ ...place, left: -250, top: -200, fill: "#75d265" }));
canvas.add(new Rect({ ...place, left: 300, top: 250, fill: "#fb8b28" }));
manager.setViewportToBounds();

const root = document.getElementById("root")!;
document.body.append(canvas.wrapperEl);
root.style.cssText = "position: fixed; z-index: 1; left: 20px; top: 20px";
const mounted = createRoot(root);
let isOpen = false;
function show(): void {
  // The last two of the six numbers of the transform are the shift of the view, across and down.
  const [, , , , x, y] = canvas.viewportTransform;
  mounted.render(
    <ViewportNavigator
      visible
      isOpen={isOpen}
      canvasDimensions={dimensions}
      view={{ zoom: manager.zoomPercentage, x, y }}
      onPanStart={() => {}}
      onPan={(dx, dy, event) => manager.panBy(dx, dy, event)}
      onPanEnd={() => {}}
      onZoomIn={() => manager.zoomIn()}
      onZoomOut={() => manager.zoomOut()}
    />,
  );
}
show();

const workbench = {
  canvas,
  manager,
  // `isOpen` is a plain variable that React doesn't watch, so the change shows only through a new
  // render.
  openMap(): void {
    isOpen = true;
    show();
  },
  showPicture(): void {
    // The picture travels as the `detail` of a window event, not as a prop.
    const detail = generateCompositeImageData(canvas, manager, true);
    window.dispatchEvent(new CustomEvent("drawing:thumbnail:changed", { detail }));
  },
};
export type NavigatorWorkbench = typeof workbench;
Object.assign(window, workbench);
