import type { Sharp } from "sharp";
import { lanes } from "../lanes";

/**
 * Dots of the largest picture that is read, more than photos have. One of a single colour may have any number of them in a
 * few kilobytes.
 */
const MOST_DOTS = 50_000_000;
/** What has more takes so long that other pictures must not wait for it. */
const LARGE = 8_000_000;

/** The service has four threads for such work, which files need as well. */
const usual = lanes(2);
const large = lanes(1);
/** Looks how large a picture is. */
const measured = lanes(2);

/**
 * Works on a picture, a file or its bytes, as soon as it is its turn: whoever wants one in hundreds of sizes holds up no
 * other. Loaded with the first one, as that takes longer than the rest of the service.
 */
export async function withPicture<Result>(
  source: string | Uint8Array,
  work: (picture: Sharp, size: { width: number; height: number }) => Promise<Result>,
  /** Where the bytes were made of a stored picture. */
  path = typeof source === "string" ? source : undefined,
): Promise<Result> {
  const { default: sharp } = await import("sharp");
  // Each is read for one answer: to keep it would only take memory.
  sharp.cache(false);
  const open = () => sharp(source, { limitInputPixels: MOST_DOTS });
  const file = typeof source === "string" ? source : undefined;
  const { width, height } = await measured(path, () => open().metadata(), file);
  const inTurn = width * height > LARGE ? large : usual;
  return inTurn(path, () => work(open(), { width, height }));
}
