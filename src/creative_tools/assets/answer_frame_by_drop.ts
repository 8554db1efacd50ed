import type { ModifiedEvent } from "fabric";
import type { CanvasStore } from "../drawing/canvas_store";
import { replaceShortcut } from "./replace_shortcut";

/** What is dragged onto a response frame that asks for such a thing fills it. Answers whether that has happened. */
export function answerFrameByDrop({ scene, flags }: CanvasStore, event: object): boolean {
  const { target, transform, e } = event as Partial<ModifiedEvent>;
  const isDrop = transform?.action === "drag" && transform.actionPerformed;
  if (!scene || !target || !isDrop || !flags.isOn("creative-tools-drop-zones-drag-drop")) return false;
  const frame = scene.editing.getShortcutAtPosition(e ? scene.view.toPagePoint(e) : target.getCenterPoint());
  if (!frame?.objectCanBeDroppedHere(target)) return false;
  replaceShortcut(scene, frame, target);
  return true;
}
