import type { DragEvent } from "react";
import { convertFileToAssetData } from "../../core/assets/asset_data";
import type { CanvasStore } from "../drawing/canvas_store";
import { placeAssets } from "./place_assets";

/** Else the browser opens the file in place of the editor. */
export function acceptFiles(event: DragEvent): void {
  if (event.dataTransfer.types.includes("Files")) event.preventDefault();
}

/** Places files where they were dropped. Beside the page they go where there is room. */
export function dropFiles(canvas: CanvasStore, event: DragEvent): void {
  const files = [...event.dataTransfer.files];
  if (!files.length) return;
  event.preventDefault();
  const { clientX: x, clientY: y } = event;
  const { view, selection } = canvas.scene!;
  // It ends what was being written, as a press beside the text does.
  selection.deselectActiveObjects();
  const page = view.element.getBoundingClientRect();
  const isOnPage = x >= page.left && x <= page.right && y >= page.top && y <= page.bottom;
  const dropPoint = isOnPage ? { x: x - page.left, y: y - page.top } : undefined;
  const assets = files.map((file) => convertFileToAssetData(file));
  void placeAssets(canvas, assets, { dropPoint });
}
