import {
  getSupportedAudioFileTypeNames,
  getSupportedImageFileTypeNames,
  getSupportedVideoFileTypeNames,
} from "../../core/assets/file_types";
import { deviceInfo } from "../../core/environment/device_info";
import { Dialogs } from "../../design/dialogs/dialogs";

export function alertUnsupportedFile(): Promise<void> {
  const names = [
    ...getSupportedImageFileTypeNames(),
    ...getSupportedVideoFileTypeNames(deviceInfo.isSafari),
    ...getSupportedAudioFileTypeNames(),
  ];
  const last = names.pop();
  return Dialogs.ok("Unsupported File Type", `Please use a ${names.join(", ")}, or ${last}.`);
}
