/*
 * Offers the link tool; its action does no more than open the link overlay.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";

export const addLink: EditorAction = {
  label: "Link",
  testID: ":show-link-adder",
  icon: ImageAssets.Icons.link_black,
  instrument: "CreativeTools:Link",
  run: (editor) => editor.openOverlay("link"),
};
