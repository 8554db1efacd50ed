import { pictureExtension } from "../files/file_types";
import { keepBytes } from "../files/unused_files";
import { ServiceError } from "../http/errors";
import type { Session } from "../rights";
import type { Service } from "../service";

/** Bytes of the pictures that come with one form. */
export const LARGEST_PICTURES = 40_000_000;

/** Keeps a picture until something holds it. */
export async function keepPicture(service: Service, session: Session, bytes: Uint8Array): Promise<string> {
  const extension = pictureExtension(bytes);
  if (!extension || extension === "heic") throw new ServiceError(400, "Please choose a JPG or PNG picture.");
  return keepBytes(service, session, extension, bytes);
}
