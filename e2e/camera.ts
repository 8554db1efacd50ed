import type { Page } from "playwright-core";
import QRCode from "qrcode";

/** From now on the camera sees this code, until somebody holds up another one. */
export async function holdUp(page: Page, code: string): Promise<void> {
  await page.evaluate(
    async (source) => {
      const image = new Image();
      image.src = source;
      await image.decode();
      const canvas = document.createElement("canvas");
      canvas.width = canvas.height = 480;
      const context = canvas.getContext("2d")!;
      setInterval(() => context.drawImage(image, 0, 0, 480, 480), 50);
      navigator.mediaDevices.getUserMedia = async (wanted) => {
        // The browser's own camera shows no code, but refuses what no camera can do.
        const camera = await MediaDevices.prototype.getUserMedia.call(navigator.mediaDevices, wanted);
        for (const track of camera.getTracks()) track.stop();
        return canvas.captureStream(20);
      };
    },
    await QRCode.toDataURL(code, { scale: 8 }),
  );
}

/** The person doesn't allow the camera. */
export async function refuseCamera(page: Page): Promise<void> {
  await page.evaluate(() => {
    const refusal = new DOMException("", "NotAllowedError");
    navigator.mediaDevices.getUserMedia = () => Promise.reject(refusal);
  });
}
