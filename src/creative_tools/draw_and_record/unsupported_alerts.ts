/*
 * Tells somebody that this browser can't record the page or film with the camera, and what to use
 * instead. Both exported functions first check for an Apple tablet or phone, which gets a fixed
 * text that points to the app. Otherwise browserWords() supplies the browser's name and the
 * alternatives for the text. Each passes on the promise that tell() returns.
 */
import { deviceInfo } from "../../core/environment/device_info";
import { tell } from "../../design/dialogs/ask";

const APP_ADVICE = "On iPad or iPhone, download the Kivora Learner app from the App Store.";

/**
 * Worked out once, when the module loads. An iPad that passes for a Mac must count here, or it
 * would miss the advice about the app.
 */
const isApplesTablet = deviceInfo.isiOSBrowser || deviceInfo.isiPadPretendingToBeMac;

function browserWords(): { browser: string; choice: string } {
  if (deviceInfo.isEdge) {
    return { browser: "This Version of Edge", choice: "Chrome, Firefox, or the latest version of Edge" };
  }
  return { browser: deviceInfo.isSafari ? "Safari" : "your web browser", choice: "Chrome or Firefox" };
}

export function showRecordingUnsupported(): Promise<unknown> {
  if (isApplesTablet) {
    return tell({
      title: "Draw+Record Not Supported on Safari",
      message: [
        "On a computer, use Chrome, Firefox or Edge to record Draw+Record videos.",
        APP_ADVICE,
        "To record only voice, click ❞ Caption > Add Voice Caption.",
      ].join("\n"),
      isOverWork: true,
    });
  }
  const { browser, choice } = browserWords();
  return tell({
    title: `Draw+Record Not Supported on ${browser}`,
    message: `Please use ${choice} to record Draw+Record videos. \nTo record only voice, click ❞ Caption > Voice Caption.`,
    isOverWork: true,
  });
}

/** With the camera. */
export function showFilmingUnsupported(): Promise<unknown> {
  if (isApplesTablet) {
    return tell({
      title: "Video Recording Not Supported on Safari",
      message: `On a computer, use Chrome, Firefox or Edge to record videos.\n${APP_ADVICE}`,
      isOverWork: true,
    });
  }
  const { browser, choice } = browserWords();
  return tell({
    title: `Video Recording Not Supported on ${browser}`,
    message: `Please use ${choice} to record webcam videos.`,
    isOverWork: true,
  });
}
