const LOCK_ADVICE = "Click the 🔒 lock icon in the browser address bar to give Kivora permission to use the";

const DEFAULT = {
  title: "Please Allow Access to Camera/Mic",
  message: `${LOCK_ADVICE} camera or microphone.`,
};
const REFUSED = { title: "Please Allow Access to Camera", message: `${LOCK_ADVICE} camera.` };

const WORDS: Partial<Record<string, typeof DEFAULT>> = {
  PermissionDismissedError: REFUSED,
  PermissionDeniedError: REFUSED,
  NotReadableError: {
    title: "Unable to Access Selected Camera",
    message:
      "Click the 📹 camera icon in the browser address bar to enable additional cameras or switch between cameras.",
  },
};

/** What the console's recorder and camera tell and hear. */
export const getMediaService = {
  /** Of `callbacksService`. */
  EVENTS: {
    /** Somebody wants to move on: a recorder that runs ends its recording. */
    PAUSE_AUDIO: "mediaService.pauseAudioRecorder",
  },
  /** By the name of the browser's error. */
  getErrorTitle: (errorName: string) => (WORDS[errorName] ?? DEFAULT).title,
  getErrorMessage: (errorName: string) => (WORDS[errorName] ?? DEFAULT).message,
} as const;
