import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { tellError } from "../alerts/or_tell";
import { ExitButton } from "../elements/exit_button";
import { ModalHeader } from "../elements/modal_header";
import { router } from "../router/console_router";
import { setSiteError } from "../alerts/page_notices";
import { QR_VIDEO_ID, qrReaderService } from "./qr_reader_service";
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
  const [isAsking, setAsking] = useState(false);
  useEffect(() => {
    const visit = new AbortController();
    const scan = async (code: string) => {
      if (!qrReaderService.canScanCode) return;
      qrReaderService.setCanScanCode(false);
      setSiteError(null);
      setAsking(true);
      try {
        const reply = await askAboutCode(code, visit.signal);
        dialog.close();
        openScanned(reply, code);
      } catch (error) {
        setAsking(false);
        await tellError(error);
        if (!visit.signal.aborted) qrReaderService.setCanScanCode(true);
      }
    };
    qrReaderService.setCanScanCode(true);
    void qrReaderService
      .setupQRReader((code) => void scan(code))
      .then((canScan) => !canScan && dialog.dismiss());
    // Whoever goes elsewhere, by the browser's buttons, takes the camera for closed.
    const stopWatching = reaction(
      () => router.location.path,
      () => dialog.dismiss(),
    );
    return () => {
      visit.abort();
      stopWatching();
      qrReaderService.resetQRReader();
    };
  }, [dialog]);

  return (
    <>
      <ModalHeader title="Scan QR Code">
        <ExitButton size="small" onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <div className={styles.view}>
        {(isAsking || !qrReaderService.videoOn) && <CircularProgress size={56} aria-label="Loading" />}
        {/* It plays on unseen, to be there at once for the next try. */}
        <video
          id={QR_VIDEO_ID}
          muted
          playsInline
          className={joinClasses(styles.video, isAsking && styles.hidden)}
        />
      </div>
    </>
  );
});
