import type { Sharp } from "sharp";

/**
 * Dots of the largest picture that is read, more than photos have. One of a single colour may have any number of them in a
 * few kilobytes.
 */
const MOST_DOTS = 50_000_000;
/** What has more takes so long that other pictures must not wait for it. */
const LARGE = 8_000_000;

/** The service has four threads for such work, which files need as well. */
const lanes = {
  usual: { free: 2, waiting: [] as (() => void)[] },
  large: { free: 1, waiting: [] as (() => void)[] },
};

/**
 * Works on a picture, a file or its bytes, as soon as it is its turn. Loaded with the first one, as that takes longer than
 * the rest of the service.
 */
export async function withPicture<Result>(
  source: string | Uint8Array,
  work: (picture: Sharp, size: { width: number; height: number }) => Promise<Result>,
): Promise<Result> {
  const { default: sharp } = await import("sharp");
  const open = () => sharp(source, { limitInputPixels: MOST_DOTS });
  const { width, height } = await open().metadata();
  const lane = width * height > LARGE ? lanes.large : lanes.usual;
  if (lane.free) lane.free--;
  else await new Promise<void>((begin) => lane.waiting.push(begin));
  try {
    return await work(open(), { width, height });
  } finally {
    const next = lane.waiting.shift();
    if (next) next();
    else lane.free++;
  }
}
