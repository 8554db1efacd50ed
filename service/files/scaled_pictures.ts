import { readFile } from "node:fs/promises";

export interface Box {
  width?: number;
  height?: number;
  /** Cut to fill the box; otherwise the whole picture fits into it. */
  isClipped: boolean;
}

/** A whole class opens the same posts at once, so what was asked for lately is kept, the latest last. */
const latest = new Map<string, Promise<Buffer | undefined>>();
const MOST_KEPT = 200;

/** Nothing for a picture that can't be read: the browser then gets it as it is. */
export function scaledPicture(path: string, changeDate: number, box: Box): Promise<Buffer | undefined> {
  const key = JSON.stringify([path, changeDate, box]);
  const picture = latest.get(key) ?? scale(path, box);
  latest.delete(key);
  latest.set(key, picture);
  if (latest.size > MOST_KEPT) latest.delete(latest.keys().next().value!);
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
