import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/palette";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { tellFailure } from "../../design/dialogs/tell_failure";
import { ExitButton } from "../elements/exit_button";
import { ModalHeader } from "../elements/modal_header";
import type { ServerRequest } from "../requests/server_request";
import { router } from "../router/console_router";
import { updateAppConfig } from "../start/app_config";
import { QR_VIDEO_ID, qrReaderService } from "./qr_reader_service";
import styles from "./scan_dialog.module.css";
import { askAboutCode, openScanned, type ScanReply } from "./scanned_code";

export function openQRCodeModal(): OpenDialog {
  return openDialog((dialog) => <ScanQRDialog dialog={dialog} />, {
    name: "scanQRCode",
    maxWidth: "xs",
    fullWidth: true,
  });
}

const ScanQRDialog = observer(function ScanQRDialog({ dialog }: { dialog: OpenDialog }) {
  const [request, setRequest] = useState<ServerRequest<ScanReply>>();
  useEffect(() => () => request?.cancel(), [request]);
  useEffect(() => {
    const scan = (code: string) => {
      if (!qrReaderService.canScanCode) return;
      qrReaderService.setCanScanCode(false);
      updateAppConfig({ siteError: null });
      setRequest(
        askAboutCode(
          code,
          (reply) => {
            dialog.close();
            openScanned(reply, code);
          },
          async (error) => {
            await tellFailure(error);
            qrReaderService.setCanScanCode(true);
          },
        ),
      );
    };
    qrReaderService.setCanScanCode(true);
    void qrReaderService.setupQRReader(scan).then((canScan) => !canScan && dialog.dismiss());
    // Whoever goes elsewhere, by the browser's buttons, takes the camera for closed.
    const stopWatching = reaction(
      () => router.location.path,
      () => dialog.dismiss(),
    );
    return () => {
      stopWatching();
      qrReaderService.resetQRReader();
    };
  }, [dialog]);

  const isAsking = request?.isLoading;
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
