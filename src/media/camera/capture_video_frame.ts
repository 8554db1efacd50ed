const JPEG_QUALITY = 0.92;

/** What a video shows at this moment, at the video's own size. The address is a data URL. */
export async function captureVideoFrame(
  video: HTMLVideoElement,
  /** As in a mirror. */
  mirrored = false,
  type: "image/jpeg" | "image/png" = "image/jpeg",
): Promise<{ assetUrl: string }> {
  const { videoWidth: width, videoHeight: height } = video;
  if (!width || !height) throw new Error("The video shows no picture yet");
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width, height });
  const context = canvas.getContext("2d")!;
  if (mirrored) {
    context.translate(width, 0);
    context.scale(-1, 1);
  }
  context.drawImage(video, 0, 0, width, height);
  const assetUrl = canvas.toDataURL(type, JPEG_QUALITY);
  // Browsers free the memory of a canvas late, but at once when it has no size.
  canvas.width = canvas.height = 0;
  return { assetUrl };
}
