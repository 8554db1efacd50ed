import { refused } from "../http/errors";
import { pauseAfter } from "../pauses";
import { pictureExtension } from "./file_types";
import type { FileOrigin } from "./stored_files";
import { keepBytes } from "./unused_files";

/** Keeps a picture that came as base64 text, scaled down by the page already. Answers the file's name. */
export async function storePicture(origin: FileOrigin, base64: string): Promise<string> {
  await pauseAfter(base64.length);
  const bytes = decode(base64);
  const extension = pictureExtension(bytes);
  if (extension !== "jpg" && extension !== "png") throw refused("Please choose a JPG or PNG picture.");
  return keepBytes(origin, extension, bytes);
}

const [SPACE, PLUS] = Buffer.from(" +");

/** Forms make a space of each plus. A text with millions of them would take seconds to put right. */
function decode(base64: string): Buffer {
  const letters = Buffer.from(base64, "latin1");
  for (let place = 0; place < letters.length; place++) {
    if (letters[place] === SPACE) letters[place] = PLUS!;
  }
  return Buffer.from(letters.toString("latin1"), "base64");
}
