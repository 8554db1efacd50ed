/*
 * Puts a sound onto the page as a label, once the page's limit, the file's size and the sound
 * itself have been checked.
 */
import { checkSound } from "./check_sound";
import { alertFileTooLarge, isTooLarge } from "./file_size_limit";
import { hasReachedAudioLimit, showAudioLimit } from "./media_limits";
import { Refusal, type Placer } from "./placer";
import { placeOf, replaceShortcut } from "./replace_shortcut";

/** Sounds are heard from a label that says "Listen". */
export const placeAudio: Placer = async (
  canvas,
  sound,
  { coords, offset, shortcutToReplace: frame, onReady },
) => {
  if (hasReachedAudioLimit(canvas)) throw new Refusal(showAudioLimit);
  if (isTooLarge(canvas, sound, "Upload button on the canvas")) throw new Refusal(alertFileTooLarge);
  await checkSound(sound.assetUrl);
  // Begins the undo step of `placeAssets`, so it must come before the label is added.
  onReady?.();
  const scene = canvas.scene!;
  // The frame's place has to be read before `replaceShortcut` removes the frame.
  const label = scene.adding.addAudioTextLabel(sound.assetUrl, placeOf(frame) ?? coords, offset);
  if (frame) replaceShortcut(scene, frame, label);
  canvas.takePen("hand");
  return [sound];
};
