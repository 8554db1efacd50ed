/*
 * Adds a text label, either free on the page or in the place of a response frame, which returns
 * under a condition when the label is removed.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";
import { placeOf, replaceShortcut } from "../assets/replace_shortcut";

export const addLabel: EditorAction = {
  label: "Label",
  testID: ":label-button",
  icon: ImageAssets.Icons.label_tool_black,
  instrument: "CreativeTools:Label",
  keys: "t",
  run({ canvas }, frame) {
    const scene = canvas.scene!;
    scene.selection.deselectActiveObjects();
    canvas.takePen("hand");
    const label = scene.adding.addLabel(placeOf(frame), null, frame);
    if (!frame) return;
    const page = frame.canvas!;
    // Must be read before the exchange: insertAt needs the frame's old place in the stack, 2 for
    // the third object.
    const index = page.getObjects().indexOf(frame);
    replaceShortcut(scene, frame, label);
    label.replacedFrame = frame;
    // Whoever has written nothing finds it as it was.
    label.once("removed", () => {
      if (label.kivoraGetAllowsMovingWhileEditing()) page.insertAt(index, frame);
    });
  },
};
