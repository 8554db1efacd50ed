import jsQR from "jsqr";

const SCAN_EVERY_MS = 150;
/** Larger pictures take longer and are read no better. */
const LONGEST_SIDE = 640;

/** Reads codes from a playing video, until the function that it answers is called. */
export function scanVideo(video: HTMLVideoElement, onScan: (text: string) => void): () => void {
  const canvas = document.createElement("canvas");
  const context = canvas.getContext("2d", { willReadFrequently: true })!;
  const timer = setInterval(() => {
    const { videoWidth, videoHeight } = video;
    if (!videoWidth) return;
    const scale = Math.min(1, LONGEST_SIDE / Math.max(videoWidth, videoHeight));
    canvas.width = Math.round(videoWidth * scale);
    canvas.height = Math.round(videoHeight * scale);
    context.drawImage(video, 0, 0, canvas.width, canvas.height);
    const { data, width, height } = context.getImageData(0, 0, canvas.width, canvas.height);
    const text = jsQR(data, width, height, { inversionAttempts: "dontInvert" })?.data;
    if (text) onScan(text);
  }, SCAN_EVERY_MS);
  return () => clearInterval(timer);
}
