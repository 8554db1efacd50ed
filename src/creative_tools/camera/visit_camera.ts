import { when } from "mobx";
import type { KivoraShortcut } from "../../canvas";
import type { EditorStore } from "../editor_store";

/** Leaves the page for the browser's camera. A recording of the page rests until both are back. */
export async function visitCamera(
  { camera, canvas, screenRecording }: EditorStore,
  isVideo: boolean,
  frame?: KivoraShortcut,
): Promise<void> {
  // What is on its way to the page would find it gone.
  await when(() => !canvas.isLoadingMedia);
  const wasRecording = screenRecording.state.isRecording();
  await screenRecording.pause();
  await camera.takeForPage(isVideo, frame);
  if (wasRecording) await screenRecording.resume();
}
