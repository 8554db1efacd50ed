import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { getNativeErrorAlertStrings } from "../../core/host/native_texts";
import { tell } from "../../design/dialogs/ask";
import { orTell } from "../alerts/or_tell";
import { openQRCodeModal } from "./scan_dialog";
import { askAboutCode, openScanned } from "./scanned_code";

/** Points the camera at a code and opens what it stands for: with the phone app's own scanner, or in the page. */
export async function scanQRCode(): Promise<void> {
  const message = { namespace: NativeNamespace.Camera, action: "scanQRCode" };
  if (!NativeBridge.canSendMessage(message)) {
    openQRCodeModal();
    return;
  }
  let code: string;
  try {
    code = (await NativeBridge.sendMessage<{ qrData: string }>(message)).qrData;
  } catch (error) {
    // Whoever closes the scanner needs no alert.
    await tell(getNativeErrorAlertStrings(error as never));
    return;
  }
  const reply = await orTell(askAboutCode(code));
  if (reply) openScanned(reply, code);
}
