import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { joinClasses } from "../../design/core/join_classes";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { tellError } from "../alerts/or_tell";
import { ExitButton } from "../elements/exit_button";
import { ModalHeader } from "../elements/modal_header";
import { router } from "../router/console_router";
import { setSiteError } from "../alerts/page_notices";
import { QR_VIDEO_ID, QrReader } from "./qr_reader";
import styles from "./scan_dialog.module.css";
import { askAboutCode, openScanned } from "./scanned_code";

export function openQRCodeModal(): OpenDialog {
  return openDialog((dialog) => <ScanQRDialog dialog={dialog} />, {
    name: "scanQRCode",
    maxWidth: "xs",
    fullWidth: true,
  });
}

const ScanQRDialog = observer(function ScanQRDialog({ dialog }: { dialog: OpenDialog }) {
  const [reader] = useState(() => new QrReader());
  const [asking] = useState(() => new OneAtATime());
  useEffect(() => {
    const visit = new AbortController();
    const open = async (code: string) => {
      setSiteError(null);
      try {
        const reply = await askAboutCode(code, visit.signal);
        reader.stop();
        dialog.close();
        openScanned(reply, code);
      } catch (error) {
        // The code is still before the camera, and would be asked about again and again.
        await tellError(error);
      }
    };
    void reader
      .start((code) => void asking.run(() => open(code)))
      .then((canScan) => !canScan && dialog.dismiss());
    // Whoever goes elsewhere, by the browser's buttons, takes the camera for closed.
    const stopWatching = reaction(
      () => router.location.path,
      () => dialog.dismiss(),
    );
    return () => {
      visit.abort();
      stopWatching();
      reader.stop();
    };
  }, [dialog, reader, asking]);

  return (
    <>
      <ModalHeader title="Scan QR Code">
        <ExitButton size="small" onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <div className={styles.view}>
        {(asking.isBusy || !reader.videoOn) && <CircularProgress size={56} aria-label="Loading" />}
        {/* It plays on unseen, to be there at once for the next try. */}
        <video
          id={QR_VIDEO_ID}
          muted
          playsInline
          className={joinClasses(styles.video, asking.isBusy && styles.hidden)}
        />
      </div>
    </>
  );
});
