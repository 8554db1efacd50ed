/*
 * Adds a screen recorder to the page of the imported canvas editor. `createSession` joins a
 * recorder to a session and returns both, with an array that fills as recordings finish.
 * `captureStream` is wrapped, so the canvas being filmed can be read from `window.filmed`. A
 * script should wait for `isReady`, which is set last.
 */
import { createRoot } from "react-dom/client";
import "../canvas/editor";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import { countDown } from "../../../src/media/recording/countdown_overlay";
import { RecordingSession } from "../../../src/media/recording/recording_session";
import { ScreenRecorder, type ScreenRecording } from "../../../src/media/screen_recorder/screen_recorder";
import { loadi18nNamespaces } from "../../../src/strings";

/** The editor's page with a recorder, steered by a test. */
function createSession({ perChange = false, countDownFrom = 0 } = {}) {
  const recorder = ScreenRecorder.create(perChange, true);
  const recordings: ScreenRecording[] = [];
  const session = new RecordingSession(recorder, {
    name: "Draw+Record",
    devices: { audio: true },
    maxTimeMs: 300_000,
    showUnsupportedAlert: async () => {},
    // With 0 seconds this gives `true` at once and shows no countdown. Otherwise the overlay's
    // result counts, and the overlay gets the session's signal.
    countDown: async (signal) =>
      countDownFrom === 0 ||
      countDown(
        {
          seconds: countDownFrom,
          countdownMessage: "Record your screen and voice in... ",
          countdownCompleteMessage: "Record your screen and voice in... GO!",
          completeButtonTitle: "Start Recording",
        },
        signal,
      ),
    onRecorded: (recording) => recordings.push(recording),
  });
  return { recorder, session, recordings };
}

const workbench = {
  createSession,
  isReady: false,
  /** What the film shows. A busy computer leaves frames out of the film itself. */
  filmed: undefined as HTMLCanvasElement | undefined,
};
export type ScreenWorkbench = typeof workbench;
Object.assign(window, workbench);

const { captureStream } = HTMLCanvasElement.prototype;
// A `function` and not an arrow, because `this` must be the canvas on which it was called. Sitting
// on the prototype, it covers every canvas of the page; the latest one filmed wins.
HTMLCanvasElement.prototype.captureStream = function film(...args) {
  Object.assign(window, { filmed: this });
  return captureStream.apply(this, args);
};

await loadi18nNamespaces();
createRoot(document.body.appendChild(document.createElement("div"))).render(<OverlayHost />);
// Set on `window` itself: the earlier assignment copied `false`, so a change to
// `workbench.isReady` wouldn't be seen there.
Object.assign(window, { isReady: true });
