import { unzipSync } from "fflate";
import { ServiceError } from "../../http/errors";
import { readBody } from "../../http/read_body";

const LARGEST_UPLOAD = 200_000_000;
const LARGEST_UNPACKED = 250_000_000;
const MOST_ENTRIES = 500;

export const readBytes = (request: Request): Promise<Buffer> => readBody(request, LARGEST_UPLOAD, tooLarge);

/** The entries by name. Names only look entries up: no file is ever called by them. */
export function unpack(zip: Uint8Array): Map<string, Uint8Array> {
  let unpacked = 0;
  let count = 0;
  try {
    const entries = unzipSync(zip, {
      filter({ size, originalSize }) {
        // Many entries may share the same packed bytes, so both sizes count.
        unpacked += Math.max(size, originalSize);
        count += 1;
        if (unpacked > LARGEST_UNPACKED || count > MOST_ENTRIES) throw tooLarge();
        return true;
      },
    });
    return new Map(Object.entries(entries));
  } catch (error) {
    if (error instanceof ServiceError) throw error;
    throw unreadable();
  }
}

function tooLarge(): ServiceError {
  return new ServiceError(413, "This post is too large.", "Please use smaller files or fewer pages.");
}

export function unreadable(): ServiceError {
  return new ServiceError(400, "This post could not be read.", "Please try to send it again.");
}

export function isPdf(bytes: Uint8Array): boolean {
  return Buffer.from(bytes.subarray(0, 1024)).includes("%PDF-");
}
