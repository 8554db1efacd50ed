/*
 * Tells somebody in a dialog why the camera can't be used, with advice and a link to help. The
 * error's name picks the words from a table, and names that aren't in it get the general advice.
 */
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { tell } from "../../design/dialogs/ask";

/**
 * Ends in the middle of a sentence: each message adds the device and the full stop.
 */
const LOCK_ADVICE = "Click the 🔒 lock icon in the browser address bar to give Kivora permission to use the";

const DEFAULT = {
  title: "Please Allow Access to Camera/Mic",
  message: `${LOCK_ADVICE} camera or microphone.`,
};
const REFUSED = { title: "Please Allow Access to Camera", message: `${LOCK_ADVICE} camera.` };

/** By the name of the browser's error. */
const WORDS: Partial<Record<string, typeof DEFAULT>> = {
  PermissionDismissedError: REFUSED,
  PermissionDeniedError: REFUSED,
  NotReadableError: {
    title: "Unable to Access Selected Camera",
    message:
      "Click the 📹 camera icon in the browser address bar to enable additional cameras or switch between cameras.",
  },
};

/**
 * The promise is that of the dialog, so a caller can wait for its answer.
 */
export function tellCameraFailure(name: string): Promise<boolean> {
  const { title, message } = WORDS[name] ?? DEFAULT;
  const advice = (
    <>
      {message}{" "}
      <a href={HELP_CENTER_URLS.cameraPermissions} target="_blank" rel="noopener noreferrer">
        Learn More
      </a>
    </>
  );
  return tell({ title, message: advice });
}
