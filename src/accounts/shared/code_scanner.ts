import { observable, runInAction } from "mobx";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { showHostError } from "./host_error";

const SCAN = { namespace: NativeNamespace.Camera, action: "scanQRCode" };

/** Reads one QR code: with the phone app's own scanner, or with the camera in the page, which `ScannerView` shows. */
export class CodeScanner {
  @observable accessor isShown = false;
  @observable accessor isReading = false;

  constructor(private readonly onCode: (code: string) => Promise<void>) {}

  open = async (): Promise<void> => {
    if (!NativeBridge.canSendMessage(SCAN)) {
      runInAction(() => (this.isShown = true));
      return;
    }
    let code: string;
    try {
      code = (await NativeBridge.sendMessage<{ qrData: string }>(SCAN)).qrData;
    } catch (error) {
      showHostError(error);
      return;
    }
    await this.read(code);
  };

  hide = (): void => {
    runInAction(() => (this.isShown = false));
  };

  read = async (code: string): Promise<void> => {
    if (this.isReading) return;
    // The same code is still before the camera, and would come again and again.
    this.hide();
    runInAction(() => (this.isReading = true));
    try {
      await this.onCode(code);
    } finally {
      runInAction(() => (this.isReading = false));
    }
  };
}
