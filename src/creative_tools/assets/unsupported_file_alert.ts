/*
 * Tells people which file types they can use instead, with the video types chosen by whether the
 * browser is Safari.
 */
import {
  getSupportedAudioFileTypeNames,
  getSupportedImageFileTypeNames,
  getSupportedVideoFileTypeNames,
} from "../../core/assets/file_types";
import { deviceInfo } from "../../core/environment/device_info";
import { tell } from "../../design/dialogs/ask";

export function alertUnsupportedFile(): Promise<unknown> {
  const names = [
    ...getSupportedImageFileTypeNames(),
    ...getSupportedVideoFileTypeNames(deviceInfo.isSafari),
    ...getSupportedAudioFileTypeNames(),
  ];
  // Taken off the list for the "or": A, B and C read "A, B, or C".
  const last = names.pop();
  return tell({
    title: "Unsupported File Type",
    message: `Please use a ${names.join(", ")}, or ${last}.`,
    isOverWork: true,
  });
}
