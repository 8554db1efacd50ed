/*
 * Offers pictures from Google Drive. The picker's module sits behind a dynamic import, which
 * withScript gets as fetchPicker when the action runs; pickFromDrive then receives the canvas.
 */
import { isMobileWebviewApp } from "../../core/environment/environment";
import { scriptOnDemand } from "../../core/utils/load_on_demand";
import { withScript } from "../../design/dialogs/with_script";
import { ImageAssets } from "../../design/pictures/image_assets";
import { isGoogleDriveAvailable } from "../../media";
import type { EditorAction } from "../actions/editor_action";

const fetchPicker = scriptOnDemand(() => import("./pick_from_drive"));

export const addFromDrive: EditorAction = {
  label: "Google Drive",
  testID: ":add-gdrive",
  icon: ImageAssets.Icons.google_drive,
  instrument: "CreativeTools:AddGDrive",
  // The flag is asked first: while it is off, the other two checks don't run.
  isShown: ({ flags }) =>
    flags.isOn("google-drive-picker-in-creative-tools") && !isMobileWebviewApp() && isGoogleDriveAvailable(),
  run: ({ canvas }) => withScript(fetchPicker, ({ pickFromDrive }) => pickFromDrive(canvas)),
};
