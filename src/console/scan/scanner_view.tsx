import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import type { OneAtATime } from "../../core/utils/one_at_a_time";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Lock } from "../../design/icons/lock";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { t } from "../../strings";
import { QR_VIDEO_ID, QrReader } from "./qr_reader";
import styles from "./scanner_view.module.css";

interface Scanner {
  /** Covers the camera, which plays on to be there at once for the next try. */
  readonly reading: OneAtATime;
  read(code: string): unknown;
  /** There will be no picture, of which the person has been told. */
  hide(): void;
}

/** The picture of the camera, for as long as it is shown. */
export const ScannerView = observer(function ScannerView({ scanner }: { scanner: Scanner }) {
  const view = useRef<HTMLDivElement>(null);
  const [reader] = useState(() => new QrReader());
  useEffect(() => {
    view.current?.scrollIntoView({ block: "nearest" });
    void reader.start((code) => void scanner.read(code)).then((canScan) => !canScan && scanner.hide());
    return () => reader.stop();
  }, [scanner, reader]);

  const { isRefused, videoOn, hasMultipleCameras } = reader;
  const { isBusy } = scanner.reading;
  return (
    <div id="kv-qr-reader-container" ref={view} className={styles.scanner}>
      {isRefused && <CameraHint />}
      <div className={styles.view} hidden={isRefused} aria-busy={isBusy}>
        <video id={QR_VIDEO_ID} muted playsInline className={styles.video} />
        {(isBusy || !videoOn) && <CircularProgress color="inherit" aria-label="Loading" />}
        {hasMultipleCameras && (
          <IconButton aria-label="Switch camera" className={styles.switch} onClick={reader.switchCamera}>
            <img src={IMAGE_PATHS.flip_camera_white} alt="" width={28} />
          </IconButton>
        )}
      </div>
    </div>
  );
});

/** How to allow the camera after all. The text marks the place of the lock. */
function CameraHint() {
  const [before, after] = t("signIn:cameraPermission").split(/<i .*<\/i>/);
  return (
    <p aria-live="polite" className={styles.hint}>
      {before}
      <Lock size={18} />
      {after}
    </p>
  );
}
