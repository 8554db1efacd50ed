/*
 * Offers the shape tool, also under the key "s"; its action just opens the shapes overlay.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";

export const addShape: EditorAction = {
  label: "Shapes",
  testID: ":show-shape-picker",
  icon: ImageAssets.Icons.shape_tool_black,
  instrument: "CreativeTools:Shapes",
  keys: "s",
  run: (editor) => editor.openOverlay("shapes"),
};
