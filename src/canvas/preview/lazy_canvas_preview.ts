import { lazy } from "react";

/** Brings the canvas engine along only when a preview is shown. */
export const KivoraFabricCanvasPreview = lazy(async () => {
  const { KivoraFabricCanvasPreview: preview } = await import("./canvas_preview");
  return { default: preview };
});
