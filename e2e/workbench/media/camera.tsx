/*
 * Mounts the camera screen behind an "Open" button and replaces two functions of
 * `navigator.mediaDevices`, so a script can delay or refuse requests and add cameras. The
 * replacements read their settings from `window` at each call and record the constraints and
 * streams there. A photo, a video or an exit is written to `window` as well and closes the screen.
 */
import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import type { AssetData } from "../../../src/core/assets/asset_data";
import { FlagSnapshot } from "../../../src/core/flags/flags";
import { LayoutSizeProvider } from "../../../src/design/layout/layout_size_provider";
import { OverlayHost } from "../../../src/design/overlays/dom_overlay";
import CameraScreen from "../../../src/media/camera/camera_screen";
import { loadi18nNamespaces } from "../../../src/strings";

/** What tests see and steer. */
const steering = {
  streams: [] as MediaStream[],
  asked: [] as MediaStreamConstraints[],
  permissionTakes: 0,
  /** Names of the errors that the next requests meet, such as "NotAllowedError". */
  refusals: [] as string[],
  otherCameras: [] as string[],
  photoUrl: "",
  video: undefined as AssetData | undefined,
  exits: 0,
};
// Copies the fields. Arrays stay shared with `steering`, but numbers and strings don't, so the
// code below reads and writes `window`.
Object.assign(window, steering);
declare global {
  interface Window extends CameraSteering {}
}
type CameraSteering = typeof steering;

const { mediaDevices } = navigator;
/**
 * Keeps the browser's own function before it is replaced. It must stay bound, since it throws when
 * called without its object.
 */
const ask = mediaDevices.getUserMedia.bind(mediaDevices);
mediaDevices.getUserMedia = async (constraints = {}) => {
  // Noted before any refusal, so refused requests are listed too.
  window.asked.push(constraints);
  // Each request uses up one name: with `["NotAllowedError"]` the first is refused and the second
  // goes through.
  const refusal = window.refusals.shift();
  if (refusal) throw new DOMException("", refusal);
  const stream = await ask(constraints);
  // The wait comes after the real stream was obtained, so the camera may already run while the
  // caller still waits.
  await new Promise((done) => setTimeout(done, window.permissionTakes));
  window.streams.push(stream);
  return stream;
};

const list = mediaDevices.enumerateDevices.bind(mediaDevices);
// The added cameras follow the real ones and carry only a kind and an id, no label.
mediaDevices.enumerateDevices = async () => [
  ...(await list()),
  ...window.otherCameras.map((deviceId) => ({ kind: "videoinput", deviceId }) as MediaDeviceInfo),
];

/** After "#": "photo" or "video", and flags, as in "#video,max-video-recording-duration=2". */
function Bench() {
  const [kind, ...flags] = location.hash.slice(1).split(",");
  const [isShown, setShown] = useState(false);
  // Flags from the address are spread last and win over these. Their values are strings:
  // "max-video-recording-duration=2" gives "2", not 2.
  const cameraFlags = new FlagSnapshot({
    "enable-mirrorcam-button": true,
    "camera-keyboard-shortcut-tooltip": 3000,
    "use-v8-codec-for-web-videos": true,
    ...Object.fromEntries(flags.map((flag) => flag.split("="))),
  });
  return (
    <>
      {isShown ? (
        <LayoutSizeProvider>
          <CameraScreen
            cameraType={kind === "video" ? "video_camera" : "photo_camera"}
            flags={cameraFlags}
            onPictureTaken={(photoUrl) => {
              window.photoUrl = photoUrl;
              setShown(false);
            }}
            onVideoTaken={(video) => {
              window.video = video;
              setShown(false);
            }}
            onExit={() => {
              window.exits++;
              setShown(false);
            }}
          />
        </LayoutSizeProvider>
      ) : (
        <button type="button" onClick={() => setShown(true)}>
          Open
        </button>
      )}
      <OverlayHost />
    </>
  );
}

await loadi18nNamespaces();
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <Bench />
  </StrictMode>,
);
