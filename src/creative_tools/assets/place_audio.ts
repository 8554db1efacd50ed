import { checkSound } from "./check_sound";
import { alertFileTooLarge, isTooLarge } from "./file_size_limit";
import { hasReachedAudioLimit, showAudioLimit } from "./media_limits";
import type { Placer } from "./place_assets";
import { Refusal } from "./refusal";
import { replaceShortcut } from "./replace_shortcut";

/** Sounds are heard from a label that says "Listen". */
export const placeAudio: Placer = async (editor, sound, { coords, offset, shortcutToReplace: frame }) => {
  if (hasReachedAudioLimit(editor)) throw new Refusal(() => showAudioLimit(editor));
  if (isTooLarge(editor, sound, "Upload button on the canvas"))
    throw new Refusal(() => alertFileTooLarge(editor));
  await checkSound(sound.assetUrl);
  const { canvas } = editor;
  const scene = canvas.scene!;
  const label = scene.adding.addAudioTextLabel(sound.assetUrl, coords, offset);
  if (frame) replaceShortcut(scene, frame, label);
  canvas.takePen("hand");
  return [sound];
};
