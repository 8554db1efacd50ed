/** The tag lies near the front: nobody wants to read a whole photo for it. */
const BYTES_TO_READ = 65_536;

const START_OF_IMAGE = 0xffd8;
const APP1 = 0xffe1;
const EXIF = 0x45786966;
const LITTLE_ENDIAN = 0x4949;
const ORIENTATION = 0x0112;

/**
 * How the camera was held, from 1 (upright) to 8, as a JPEG photo notes it. Rejects for files that note nothing.
 * Browsers turn photos by themselves; what else reads them may not.
 */
export async function getImageOrientation(file: Blob): Promise<number> {
  const view = new DataView(await file.slice(0, BYTES_TO_READ).arrayBuffer());
  const orientation = findOrientation(view);
  if (orientation === undefined) throw new Error();
  return orientation;
}

/** Throws where the file ends too early. */
function findOrientation(view: DataView): number | undefined {
  if (view.getUint16(0) !== START_OF_IMAGE) return undefined;
  let position = 2;
  while (position < view.byteLength) {
    const marker = view.getUint16(position);
    if (marker === APP1) return readExif(view, position + 4);
    if (marker >> 8 !== 0xff) return undefined;
    position += 2 + view.getUint16(position + 2);
  }
  return undefined;
}

function readExif(view: DataView, start: number): number | undefined {
  if (view.getUint32(start) !== EXIF) return undefined;
  const header = start + 6;
  const isLittleEndian = view.getUint16(header) === LITTLE_ENDIAN;
  const directory = header + view.getUint32(header + 4, isLittleEndian);
  const count = view.getUint16(directory, isLittleEndian);
  for (let entry = directory + 2; entry < directory + 2 + 12 * count; entry += 12) {
    if (view.getUint16(entry, isLittleEndian) === ORIENTATION) {
      return view.getUint16(entry + 8, isLittleEndian);
    }
  }
  return undefined;
}
