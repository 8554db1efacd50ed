import { ImageAssets } from "../../design/pictures/image_assets";
import { objectTypes, type KivoraShortcut } from "../../canvas";
import type { EditorAction } from "../actions/editor_action";
import { hasReachedAudioLimit, showAudioLimit } from "../assets/media_limits";
import { placeOf, replaceShortcut } from "../assets/replace_shortcut";
import { uploadAudio, type Sound } from "../assets/upload_audio";
import type { EditorStore } from "../editor_store";

/** A label that says "Listen", with the recorder for its voice. */
export const addVoice: EditorAction = {
  label: "Voice",
  testID: ":add-voice",
  icon: ImageAssets.Icons.audio_black,
  disabledIcon: ImageAssets.Icons.audio_disabled,
  instrument: "CreativeTools:Voice",
  isEnabled: ({ screenRecording }) => !screenRecording.state.isActive(),
  run({ canvas }, frame) {
    const scene = canvas.scene!;
    scene.selection.exitAudioPlayback();
    if (hasReachedAudioLimit(canvas)) {
      showAudioLimit(canvas);
      return;
    }
    // A response frame stays until there is something to hear.
    if (frame) scene.selection.select(frame);
    else scene.adding.addAudioTextLabel();
    scene.selection.openObjectAudioEditor(frame !== undefined);
    canvas.takePen("hand");
  },
};

/** Keeps the voice that was recorded for the selected object. In the place of a response frame comes a label. */
export function keepVoice(editor: EditorStore, voice: Sound): string {
  const scene = editor.canvas.scene!;
  const object = scene.selection.getActiveObject();
  const frame = objectTypes.isResponseFrame(object) ? (object as KivoraShortcut) : undefined;
  if (frame?.toolTypes?.includes("voice"))
    replaceShortcut(scene, frame, scene.adding.addAudioTextLabel(null, placeOf(frame)));
  return uploadAudio(editor, voice);
}
