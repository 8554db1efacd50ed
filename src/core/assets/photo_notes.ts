/** What cameras note of a JPEG photo lies near the front: nobody wants to read the whole file for it. */
const BYTES_TO_READ = 65_536;

const START_OF_IMAGE = 0xffd8;
const APP1 = 0xffe1;
const EXIF = 0x45786966;
const LITTLE_ENDIAN = 0x4949;
const ORIENTATION = 0x0112;
const PLACE = 0x8825;

/**
 * How the camera was held, from 1 (upright) to 8. Rejects for files that note nothing.
 * Browsers turn photos by themselves; what else reads them may not.
 */
export async function getImageOrientation(file: Blob): Promise<number> {
  const orientation = await readNote(file, ORIENTATION);
  if (orientation === undefined) throw new Error();
  return orientation;
}

/** Whether the photo tells where it was taken: at a child's home, for instance. */
export async function tellsPlace(file: Blob): Promise<boolean> {
  return (await readNote(file, PLACE).catch(() => undefined)) !== undefined;
}

/** Rejects where the file ends too early. */
async function readNote(file: Blob, tag: number): Promise<number | undefined> {
  const view = new DataView(await file.slice(0, BYTES_TO_READ).arrayBuffer());
  if (view.getUint16(0) !== START_OF_IMAGE) return undefined;
  let position = 2;
  while (position < view.byteLength) {
    const marker = view.getUint16(position);
    if (marker === APP1) return readExif(view, position + 4, tag);
    if (marker >> 8 !== 0xff) return undefined;
    position += 2 + view.getUint16(position + 2);
  }
  return undefined;
}

function readExif(view: DataView, start: number, tag: number): number | undefined {
  if (view.getUint32(start) !== EXIF) return undefined;
  const header = start + 6;
  const isLittleEndian = view.getUint16(header) === LITTLE_ENDIAN;
  const directory = header + view.getUint32(header + 4, isLittleEndian);
  const count = view.getUint16(directory, isLittleEndian);
  for (let entry = directory + 2; entry < directory + 2 + 12 * count; entry += 12) {
    if (view.getUint16(entry, isLittleEndian) === tag) {
      return view.getUint16(entry + 8, isLittleEndian);
    }
  }
  return undefined;
}
