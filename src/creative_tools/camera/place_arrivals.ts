/*
 * Takes the pending photo, video and sound from the camera store and adds each one to the current
 * page unless an object there already has its address. The steps run in turn within one try, so
 * the first failure ends the placing and is told to the user. The closing steps in finally run
 * either way.
 */
import { checkSound } from "../assets/check_sound";
import { loadCanvasAsset } from "../assets/load_canvas_asset";
import { placeAssets } from "../assets/place_assets";
import { Refusal } from "../assets/placer";
import { showFailure } from "../assets/show_failure";
import type { EditorStore } from "../editor_store";

/** Puts onto the page what was taken or chosen before it was on screen. What lies there already isn't added twice. */
export async function placeArrivals(editor: EditorStore): Promise<void> {
  const { camera, canvas, pages } = editor;
  const { photoUrl, video, audio, frame } = camera.arrivals;
  // Emptied before the first await: a second call made while these files load finds nothing left
  // to place.
  camera.arrivals = {};
  const { objects } = pages.currentPage!;
  try {
    if (photoUrl && !objects.some(({ src }) => src === photoUrl)) {
      await loadCanvasAsset(canvas, "image", photoUrl, { setAsActiveObject: true, shortcutToReplace: frame });
    }
    if (video && !objects.some(({ videoSrc }) => videoSrc === video.assetUrl)) {
      await placeAssets(canvas, [video], { shortcutToReplace: frame });
    }
    if (audio && !objects.some(({ audioSrc }) => audioSrc === audio.assetUrl)) {
      await checkSound(audio.assetUrl);
      canvas.scene!.adding.addAudioTextLabel(audio.assetUrl);
      canvas.takePen("hand");
    }
  } catch (error) {
    await (error instanceof Refusal ? error.tell(canvas) : showFailure("Camera", error));
  } finally {
    if (video) editor.keepRecording();
    camera.onPageBack();
  }
}
