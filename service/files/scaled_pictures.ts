import { readFile } from "node:fs/promises";

export interface Box {
  width?: number;
  height?: number;
  /** Cut to fill the box; otherwise the whole picture fits into it. */
  isClipped: boolean;
}

/** A whole class opens the same posts at once, so what was asked for lately is kept, the latest last. */
const latest = new Map<string, Promise<Buffer | undefined>>();
/** Bytes of those that are made. */
const sizes = new Map<string, number>();
const MOST_BYTES = 64_000_000;

/** Nothing for a picture that can't be read: the browser then gets it as it is. */
export function scaledPicture(path: string, changeDate: number, box: Box): Promise<Buffer | undefined> {
  const key = JSON.stringify([path, changeDate, box]);
  const picture = latest.get(key) ?? scale(path, box).then((made) => makeRoom(key, made));
  latest.delete(key);
  latest.set(key, picture);
  return picture;
}

function makeRoom(key: string, picture: Buffer | undefined): Buffer | undefined {
  // Those that can't be read take some room as well.
  sizes.set(key, 1000 + (picture?.length ?? 0));
  let bytes = [...sizes.values()].reduce((sum, size) => sum + size, 0);
  for (const oldest of latest.keys()) {
    if (bytes <= MOST_BYTES) break;
    bytes -= sizes.get(oldest) ?? 0;
    sizes.delete(oldest);
    latest.delete(oldest);
  }
  return picture;
}

async function scale(path: string, { width, height, isClipped }: Box): Promise<Buffer | undefined> {
  // Loaded with the first picture, as it takes longer than the rest of the service.
  const { default: sharp } = await import("sharp");
  try {
    return await sharp(await readFile(path))
      .autoOrient()
      .resize({ width, height, fit: isClipped ? "cover" : "inside", withoutEnlargement: true })
      .toBuffer();
  } catch {
    return undefined;
  }
}
