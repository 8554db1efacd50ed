/*
 * Draws the browser camera's live picture, the photo taken from it, and help when the camera
 * doesn't start. The decisions lie in `ImageCaptureController`; this component reads its flags and
 * the photo's `url`, and passes the video element and its playing event back. The same
 * `pressShutter` takes a photo and discards it again, depending on whether there is one, so the
 * buttons and the spacebar share one path.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CircleButton } from "../../console/elements/circle_button";
import { TextButton } from "../../console/elements/text_button";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { deviceInfo } from "../../core/environment/device_info";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { Hotkeys } from "../../design/gestures/hotkeys";
import { Camera } from "../../design/icons/camera";
import { Refresh } from "../../design/icons/refresh";
import { t } from "../../strings";
import { CameraPreview } from "../camera/camera_preview";
import styles from "./image_capture.module.css";
import { ImageCaptureController } from "./image_capture_controller";
import type { Photo } from "./photo";

interface ImageCaptureProps {
  photo: Photo;
  /** Otherwise it fills its place. */
  isModal?: boolean;
}

/** Takes a picture of a person or a class with the browser's camera. */
export const ImageCapture = observer(function ImageCapture({ photo, isModal }: ImageCaptureProps) {
  const [controller] = useState(() => new ImageCaptureController(photo));
  // `open` starts the camera and returns the cleanup that closes it, so leaving the component ends
  // the use of the camera.
  useEffect(() => controller.open(), [controller]);
  // `pressShutter` may be taken off the controller because it is an arrow function bound to it.
  // `start` and `switchCamera` are ordinary methods and have to be called on the controller, as
  // below.
  const { camera, isReady, isOpening, pressShutter } = controller;
  const { url } = photo;

  if (!deviceInfo.hasUserMedia) {
    return <p>This browser cannot access the camera. Please try the latest versions of Chrome or Firefox</p>;
  }
  // One element for several places: twice at the sides of the picture on touch devices outside a
  // modal, and once below it when the camera is ready.
  const takeButton = (
    <CircleButton size="large" color="primary" aria-label="Take photo" onClick={() => void pressShutter()}>
      <Camera />
    </CircleButton>
  );
  // Before the camera is ready there is either the spinner or the help, according to `isOpening`.
  // The preview stays mounted under a photo and is merely hidden by a class, so the video element
  // remains and a retake can go back to the running stream. The hotkey exists only while the
  // camera is ready and there is no photo; otherwise a second press of the spacebar would throw
  // the new picture away.
  return (
    <div className={joinClasses(styles.capture, isModal && styles.inModal)}>
      {!isReady && isOpening && <CircularProgress />}
      {!isReady && !isOpening && <CameraHelp onRetry={() => void controller.start()} />}
      <div className={joinClasses(styles.picture, !isReady && styles.starting)}>
        <CameraPreview
          camera={camera}
          onVideo={controller.setVideo}
          onPlaying={controller.onPlaying}
          className={url ? styles.hidden : undefined}
        />
        {url && <img src={url} alt="" />}
        {!url && camera.cameras.length > 1 && (
          <CircleButton
            aria-label="Switch Cameras"
            className={styles.switch}
            onClick={() => void controller.switchCamera()}
          >
            <Refresh />
          </CircleButton>
        )}
        {!url && !isModal && deviceInfo.isTouchEnabled && (
          <div className={styles.thumbs}>
            {takeButton}
            {takeButton}
          </div>
        )}
      </div>
      {isReady && !url && (
        <>
          <Hotkeys
            keyName="space"
            preventDefault
            filter={isBesideButtons}
            onKeyDown={() => void pressShutter()}
          />
          {takeButton}
          <Button className={styles.keyboardHint} onClick={() => void pressShutter()}>
            Press the spacebar to take a photo.
          </Button>
        </>
      )}
      {isReady && url && (
        <Button startIcon={<Refresh />} onClick={() => void pressShutter()}>
          {t("fileUpload:photoCameraUpload.retakePhotoButton.title")}
        </Button>
      )}
    </div>
  );
});

/**
 * A focused button already answers the spacebar with a click. Without this filter one press could
 * run the shutter twice, and the second run might discard the photo that the first had taken.
 */
const isBesideButtons = ({ target }: KeyboardEvent) =>
  !(target instanceof Element && target.closest("button"));

/**
 * Appears after a failure, but also when the camera takes too long, so it can show while the
 * browser's permission question is still open. Retrying runs the full start again.
 */
function CameraHelp({ onRetry }: { onRetry: () => void }) {
  return (
    <div className={styles.help}>
      <ul>
        <li>
          Click the 🔒 lock icon in the browser address bar to give Kivora permission to use the camera.
        </li>
        <li>
          Click the 📹 camera icon in the browser address bar to enable additional cameras if your device has
          more than one.
        </li>
      </ul>
      <p>
        Still not working?{" "}
        <a href={HELP_CENTER_URLS.cameraPermissions} target="_blank" rel="noopener noreferrer">
          Read our FAQ.
        </a>
      </p>
      <TextButton size="small" onClick={onRetry}>
        Retry Camera
      </TextButton>
    </div>
  );
}
