/*
 * Turns a failed attempt to open the microphone or camera into one alert and waits until it is
 * closed. Native errors bring their own title and text and are dealt with first; for the rest the
 * error's name picks the case, and names that aren't listed get a general text. The devices that
 * were asked for decide the wording, and whether the page runs in the phone app or a browser
 * decides the advice.
 */
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { isNativeError } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { tell } from "../../design/dialogs/ask";
import type { TextKey } from "../../strings";

/** What was asked for. */
export interface CaptureDevices {
  audio?: boolean;
  video?: boolean;
}

/** The message of an error of which the person has heard already. */
export const ALERT_HANDLED = "alertHandled";

/** Only these two tell that the whole computer keeps the device from the browser. */
const BLOCKED_BY_MAC = [
  "Permission denied by system",
  "The request is not allowed by the user agent or the platform in the current context, possibly because the user denied permission.",
];

/** Says why the microphone or camera doesn't start, and what helps. Resolves when the alert is closed. */
export async function showMediaStartErrorAlert(
  error: unknown,
  devices: CaptureDevices,
  purpose = "start recording",
): Promise<unknown> {
  // This has to come before the switch, which knows only the names that browsers use.
  if (isNativeError(error)) {
    const { title, message } = getNativeErrorAlertStrings(error);
    // A native error without a title shows nothing, and the promise resolves at once.
    if (title) await tell({ title, message, errorCode: error.errorCode, isOverWork: true });
    return;
  }
  // A DOMException counts as an Error here. Anything else that was thrown gets an empty name and
  // so ends in the default case.
  const { name, message: reason } = error instanceof Error ? error : { name: "", message: "" };
  // With both flags or neither it names both devices. For example, { audio: true } gives
  // "microphone" here and "Microphone" below.
  const device =
    devices.audio && !devices.video
      ? "microphone"
      : devices.video && !devices.audio
        ? "camera"
        : "microphone or camera";
  const Device = device.charAt(0).toUpperCase() + device.slice(1);

  switch (name) {
    case "NotFoundError":
    case "DevicesNotFoundError":
      // The only case that uses the purpose, which must read on after "could not", as "start
      // recording" does.
      return tell({
        title: `Kivora could not ${purpose} because there is no ${device} on this device or the ${device} is disabled.`,
        isOverWork: true,
      });
    case "NotReadableError":
    case "TrackStartError":
      return isMobileWebviewApp()
        ? tell({
            title: `${Device} In Use By Another Application`,
            message: `It looks like another application is currently using the ${device}. Please close it and try again.`,
            isOverWork: true,
          })
        : tell({
            title: `${Device} In Use By Another Website`,
            message: `It looks like another website or browser tab is currently using the ${device}. Please close that website or tab and try again.`,
            isOverWork: true,
          });
    case "NotAllowedError":
    case "PermissionDeniedError":
    case "PermissionDismissedError":
      // The reason must equal one of the texts in full. Elsewhere than on a Mac, or with another
      // reason, the denial counts as the browser's or app's own.
      if (deviceInfo.isMacDevice && BLOCKED_BY_MAC.includes(reason)) {
        return tell({
          title: `${Device} Blocked By Operating System`,
          message: <MacAdvice device={device} Device={Device} />,
          isOverWork: true,
        });
      }
      return showPermissionAlert(devices);
    default:
      return tell({ title: `Error starting ${device}`, message: "Please try again.", isOverWork: true });
  }
}

/**
 * When both were asked for, only the camera's text is shown. With neither flag there is no alert.
 */
async function showPermissionAlert({ audio, video }: CaptureDevices): Promise<void> {
  const show = (title: TextKey, inApp: TextKey, inBrowser: TextKey) =>
    tell({
      title: { i18nKey: title },
      message: { i18nKey: isMobileWebviewApp() ? inApp : inBrowser },
      isOverWork: true,
    });
  if (video) {
    await show(
      "recording:cameraPermissionDeniedTitle",
      "recording:cameraPermissionDeniedMessage",
      "recording:browserCameraPermissionDeniedMessage",
    );
  } else if (audio) {
    await show(
      "recording:microphonePermissionDeniedTitle",
      "recording:microphonePermissionDeniedMessage",
      "recording:browserMicrophonePermissionDeniedMessage",
    );
  }
}

function MacAdvice({ device, Device }: { device: string; Device: string }) {
  return (
    <>
      Open <b>System Preferences</b>, select <b>Security &amp; Privacy</b> from the available options.
      <br />
      Under the <b>Privacy</b> settings, select the <b>{Device}</b> option.
      <br />
      Enable access by checking the box to the left of your web browser.
      <br />
      Be sure to restart the browser before attempting to share your {device}.
    </>
  );
}
