/*
 * Offers the choice of a page background, also under the key "b"; its action just opens the
 * background overlay.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";

export const changeBackground: EditorAction = {
  label: "Background",
  testID: ":show-background-picker",
  icon: ImageAssets.Icons.canvas_styles_black,
  instrument: "CreativeTools:Background",
  keys: "b",
  run: (editor) => editor.openOverlay("background"),
};
