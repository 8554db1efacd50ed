import { pictureExtension } from "../files/file_types";
import type { FileOrigin } from "../files/stored_files";
import { keepBytes } from "../files/unused_files";
import { refused } from "../http/errors";

/** Bytes of the pictures that come with one form. */
export const LARGEST_PICTURES = 40_000_000;

/** Keeps a picture until something holds it. */
export async function keepPicture(origin: FileOrigin, bytes: Uint8Array): Promise<string> {
  const extension = pictureExtension(bytes);
  if (!extension || extension === "heic") throw refused("Please choose a JPG or PNG picture.");
  return keepBytes(origin, extension, bytes);
}
