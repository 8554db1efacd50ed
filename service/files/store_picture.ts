import { ServiceError } from "../http/errors";
import type { Session } from "../rights";
import type { Service } from "../service";
import { pictureExtension } from "./file_types";
import { keepBytes } from "./unused_files";

/** Keeps a picture that came as base64 text, scaled down by the page already. Answers the file's name. */
export async function storePicture(
  service: Service,
  session: Session,
  base64: string,
  classId?: string,
): Promise<string> {
  const bytes = Buffer.from(base64.replaceAll(" ", "+"), "base64");
  const extension = pictureExtension(bytes);
  if (extension !== "jpg" && extension !== "png") {
    throw new ServiceError(400, "Please choose a JPG or PNG picture.");
  }
  return keepBytes(service, session, extension, bytes, classId);
}
