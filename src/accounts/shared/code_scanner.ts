import { observable } from "mobx";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { showHostError } from "./host_error";

const SCAN = { namespace: NativeNamespace.Camera, action: "scanQRCode" };

/** Reads one QR code: with the phone app's own scanner, or with the camera in the page, which `ScannerView` shows. */
export class CodeScanner {
  @observable accessor isShown = false;
  readonly reading = new OneAtATime();

  constructor(private readonly onCode: (code: string) => Promise<void>) {}

  open = async (): Promise<void> => {
    if (!NativeBridge.canSendMessage(SCAN)) {
      this.isShown = true;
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
    this.isShown = false;
  };

  read = (code: string): Promise<void> =>
    this.reading.run(() => {
      // The same code is still before the camera, and would come again and again.
      this.hide();
      return this.onCode(code);
    });
}
