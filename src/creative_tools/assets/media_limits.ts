import type { FabricObject } from "fabric";
import type { Flags } from "../../core/flags/flags";
import { objectTypes, type KivoraVideo } from "../../canvas";
import { VideoOrigin } from "../../media";
import type { CanvasStore } from "../drawing/canvas_store";

// These ask the live page: files that come together see each other.

const videosOn = ({ scene }: CanvasStore) =>
  (scene?.selection.objects() ?? []).filter((object): object is KivoraVideo => objectTypes.isVideo(object));

/** Recordings of the page itself don't count. */
export function hasVideo(canvas: CanvasStore): boolean {
  return (
    canvas.isAddingVideo || videosOn(canvas).some(({ origin }) => origin !== VideoOrigin.SCREEN_RECORDING)
  );
}

/** Whether the page couldn't hold another one of these: a video, or a response frame for it. */
export function isOneVideoTooMany(canvas: CanvasStore, object: FabricObject | { type?: string }): boolean {
  const { origin, toolTypes = [] } = object as Partial<KivoraVideo> & { toolTypes?: string[] };
  if (objectTypes.isVideo(object)) return origin !== VideoOrigin.SCREEN_RECORDING && hasVideo(canvas);
  return toolTypes.includes("video") && Boolean(canvas.scene?.editing.findVideoShortcut());
}

/** The one from the camera. */
export function findVideoRecording(canvas: CanvasStore): KivoraVideo | undefined {
  return videosOn(canvas).find(({ origin }) => origin === VideoOrigin.VIDEO_RECORDING);
}

export function showVideoLimit(canvas: CanvasStore): void {
  canvas.showNotice("You can only have 1 video per page");
}

export function hasReachedAudioLimit({ scene, flags }: CanvasStore): boolean {
  return scene!.editing.getNumAudioObjects() >= mostVoices(flags);
}

export function showAudioLimit(canvas: CanvasStore): void {
  canvas.showNotice(`You can only have ${mostVoices(canvas.flags)} voice recordings per page`);
}

const mostVoices = (flags: Flags) => flags.number("max-audio-objects-per-page", Infinity);
