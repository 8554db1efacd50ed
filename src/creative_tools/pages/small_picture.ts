import { loadImage } from "../../core/assets/data_urls";
import { THUMBNAIL_IMAGE } from "../../canvas";

/** The drawer shows many pages at once: whole pictures would fill the memory of a cheap tablet. */
export async function makeSmallPicture(picture: string): Promise<string> {
  const image = await loadImage(picture);
  const { width, height } = THUMBNAIL_IMAGE;
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight);
  const canvas = document.createElement("canvas");
  canvas.width = Math.ceil(image.naturalWidth * scale);
  canvas.height = Math.ceil(image.naturalHeight * scale);
  canvas.getContext("2d")!.drawImage(image, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL("image/jpeg");
}
