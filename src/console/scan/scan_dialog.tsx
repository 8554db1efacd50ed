import { reaction } from "mobx";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { DialogContent } from "../../design/core/dialog";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { tellError } from "../alerts/or_tell";
import { setSiteError } from "../alerts/page_notices";
import { ExitButton } from "../elements/exit_button";
import { ModalHeader } from "../elements/modal_header";
import { router } from "../router/console_router";
import { askAboutCode, openScanned } from "./scanned_code";
import { ScannerView } from "./scanner_view";

/** Reads a code with the camera, and opens what it stands for. */
export function openQRCodeModal(): OpenDialog {
  const visit = new AbortController();
  const reading = new OneAtATime();
  const open = async (code: string) => {
    setSiteError(null);
    try {
      const reply = await askAboutCode(code, visit.signal);
      dialog.close();
      openScanned(reply, code);
      // The code is still before the camera, and would be asked about again and again.
      await dialog.closed;
    } catch (error) {
      await tellError(error);
    }
  };
  const scanner = {
    reading,
    read: (code: string) => reading.run(() => open(code)),
    hide: () => dialog.dismiss(),
  };
  const dialog: OpenDialog = openDialog(
    () => (
      <>
        <ModalHeader title="Scan QR Code">
          <ExitButton size="small" />
        </ModalHeader>
        <DialogContent>
          <ScannerView scanner={scanner} />
        </DialogContent>
      </>
    ),
    { name: "scanQRCode", maxWidth: "xs", fullWidth: true },
  );
  // Whoever goes elsewhere, by the browser's buttons, takes the camera for closed.
  const stopWatching = reaction(
    () => router.location.path,
    () => dialog.dismiss(),
  );
  void dialog.result.then(() => {
    visit.abort();
    stopWatching();
  });
  return dialog;
}
