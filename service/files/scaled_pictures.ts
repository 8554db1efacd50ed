import { withPicture } from "./pictures";

export interface Box {
  width?: number;
  height?: number;
  /** Cut to fill the box; otherwise the whole picture fits into it. */
  isClipped: boolean;
}

/**
 * Large pictures are first brought to one of these sides, in dots, from which all smaller sizes are made: whoever asks for
 * many sizes has the large one read once for each.
 */
const SIDES = [512, 2048, 4096];
const LARGE = 4_000_000;

/** A whole class opens the same posts at once, so what was asked for lately is kept, the latest last. */
const latest = new Map<string, Promise<Buffer | undefined>>();
/** Bytes of those that are made. */
const sizes = new Map<string, number>();
const MOST_BYTES = 64_000_000;

/** Nothing for a picture that can't be read: the browser then gets it as it is. */
export function scaledPicture(path: string, changeDate: number, box: Box): Promise<Buffer | undefined> {
  return keep([path, changeDate, box], async () => {
    const side = SIDES.find((side) => side >= Math.max(box.width ?? 0, box.height ?? 0));
    const reduced = await keep([path, changeDate, side], () => reduce(path, side));
    return scale(path, reduced ?? path, box);
  });
}

function keep(name: unknown[], make: () => Promise<Buffer | undefined>): Promise<Buffer | undefined> {
  const key = JSON.stringify(name);
  const picture =
    latest.get(key) ??
    make().then(
      (made) => makeRoom(key, made),
      () => makeRoom(key, undefined),
    );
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

/** Nothing for those that aren't large. */
const reduce = (path: string, side?: number): Promise<Buffer | undefined> =>
  withPicture(path, async (picture, { width, height }) =>
    width * height > LARGE
      ? picture.autoOrient().resize(side, side, { fit: "outside", withoutEnlargement: true }).toBuffer()
      : undefined,
  );

const scale = (path: string, source: string | Buffer, { width, height, isClipped }: Box): Promise<Buffer> =>
  withPicture(
    source,
    (picture) =>
      picture
        .autoOrient()
        .resize({ width, height, fit: isClipped ? "cover" : "inside", withoutEnlargement: true })
        .toBuffer(),
    path,
  );
