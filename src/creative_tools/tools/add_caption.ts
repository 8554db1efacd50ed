/*
 * Offers the caption tool, which ends audio playback and the selection before it opens the caption
 * overlay.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";

export const addCaption: EditorAction = {
  label: "Caption",
  testID: ":add-caption",
  icon: ImageAssets.Icons.caption_tool_black,
  instrument: "CreativeTools:Caption",
  // On larger screens it has a place of its own.
  isShown: (editor) => editor.isCaptionInToolbar,
  run(editor) {
    // Without a scene these two calls are skipped, and the overlay opens all the same.
    editor.canvas.scene?.selection.exitAudioPlayback();
    editor.canvas.scene?.selection.deselectActiveObjects();
    editor.openOverlay("caption");
  },
};
