import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { tell } from "../../design/dialogs/ask";

/** Whether the device can record. Where it can't, an alert says what to do instead. */
export function canRecordOrTell(iosMessage: string, unsupportedBrowserMessage: string): boolean {
  if (isMobileWebviewApp()) return true;
  if (deviceInfo.isiOSBrowser || deviceInfo.isiPadPretendingToBeMac) {
    void tell({ title: "Download Kivora App!", message: iosMessage });
    return false;
  }
  if (!deviceInfo.hasUserMedia) void tell({ message: unsupportedBrowserMessage });
  return deviceInfo.hasUserMedia;
}
