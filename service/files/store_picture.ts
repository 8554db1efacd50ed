import { ServiceError } from "../http/errors";
import { pictureExtension } from "./file_types";
import type { FileOrigin } from "./stored_files";
import { keepBytes } from "./unused_files";

/** Keeps a picture that came as base64 text, scaled down by the page already. Answers the file's name. */
export async function storePicture(origin: FileOrigin, base64: string): Promise<string> {
  const bytes = Buffer.from(base64.replaceAll(" ", "+"), "base64");
  const extension = pictureExtension(bytes);
  if (extension !== "jpg" && extension !== "png") {
    throw new ServiceError(400, "Please choose a JPG or PNG picture.");
  }
  return keepBytes(origin, extension, bytes);
}
