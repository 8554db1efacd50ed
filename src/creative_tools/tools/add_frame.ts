import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";

/** A place on the page where students are to answer, and with what. */
export const addFrame: EditorAction = {
  label: "Add shortcut",
  testID: ":add-shortcut",
  icon: ImageAssets.Icons.shortcuts_black,
  instrument: "CreativeTools:Frames",
  keys: "d",
  isShown: ({ flags, isTeacherEditingActivity }) =>
    isTeacherEditingActivity && flags.value("creative-tools-drop-zones") === "ON",
  tag: ({ flags }) => (flags.isOn("creative-tools-frames-beta-tag") ? "beta" : undefined),
  run: (editor) => editor.openOverlay("frames"),
};
