import { lazyComponent } from "../../core/utils/load_on_demand";

/** Brings the canvas engine along only when a preview is shown. */
export const KivoraFabricCanvasPreview = lazyComponent(
  () => import("./canvas_preview"),
  () => false,
);
