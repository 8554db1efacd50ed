/*
 * Takes a photo for the page. If the host can take it, the result goes straight to placeAssets;
 * otherwise the camera is visited. Both ways pass on the response frame that is to be filled.
 */
import { ImageAssets } from "../../design/pictures/image_assets";
import type { EditorAction } from "../actions/editor_action";
import { placeAssets } from "../assets/place_assets";
import { canHostTake, takePhotoOnHost } from "../camera/host_camera";
import { visitCamera } from "../camera/visit_camera";

export const takePhoto: EditorAction = {
  label: "Photo",
  testID: ":add-photo",
  icon: ImageAssets.Icons.photo_tool_black,
  instrument: "CreativeTools:AddPhoto",
  keys: "c",
  async run(editor, frame) {
    if (canHostTake("takePhoto")) {
      await placeAssets(editor.canvas, [await takePhotoOnHost()], { shortcutToReplace: frame });
    } else {
      await visitCamera(editor, false, frame);
    }
  },
};
