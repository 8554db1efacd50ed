/*
 * Builds tiny JPEG files byte by byte and reads them back through the two exported functions. Each
 * file is a start mark followed by segments, so a case can leave out, reorder or cut off what the
 * reader walks through.
 */
import { expect, test } from "vitest";
import { getImageOrientation, tellsPlace } from "./photo_notes";

/**
 * The length 4 counts its own two bytes and the two after them, but not the marker; the reader
 * must skip exactly that far.
 */
const APP0 = [0xff, 0xe0, 0, 4, 0, 0];
const EXIF = Array.from("Exif\0\0", (letter) => letter.charCodeAt(0));

const inOrder = (isLittleEndian: boolean, bytes: number[]) => (isLittleEndian ? bytes.toReversed() : bytes);

/** A segment whose only entry is the orientation, or another tag. */
function exif(isLittleEndian: boolean, orientation: number, tag = [0x01, 0x12]): number[] {
  const order = (...bytes: number[]) => inOrder(isLittleEndian, bytes);
  // Header 8 bytes, entry count 2, one entry 12: 22 in all. The offset 8 points right behind the
  // header.
  const tiff = [
    ...(isLittleEndian ? [0x49, 0x49] : [0x4d, 0x4d]),
    ...order(0, 42),
    ...order(0, 0, 0, 8),
    ...order(0, 1),
    ...order(...tag),
    ...order(0, 3),
    ...order(0, 0, 0, 1),
    ...order(0, orientation),
    ...[0, 0],
  ];
  // The length is 2 + 6 + 22 = 30, which fits into its lower byte.
  return [0xff, 0xe1, 0, 2 + EXIF.length + tiff.length, ...EXIF, ...tiff];
}

const jpeg = (...segments: number[][]) => new Blob([new Uint8Array([0xff, 0xd8, ...segments.flat()])]);

// Cut to 20 bytes, the segment ends right after the entry count, so reading the first tag fails.
// The reversed name ends the search at that segment, although a good one follows.
test.each([
  ["Intel's byte order", jpeg(exif(true, 6)), 6],
  ["Motorola's byte order, after another segment", jpeg(APP0, exif(false, 3)), 3],
  ["no such tag", jpeg(exif(true, 6, [0x01, 0x10])), undefined],
  ["another kind of data first", jpeg([0xff, 0xe1, 0, 8, ...EXIF.toReversed()], exif(true, 6)), undefined],
  ["an end in the middle", jpeg(exif(true, 6).slice(0, 20)), undefined],
  ["no photo", new Blob(["<svg/>"]), undefined],
  ["nothing", new Blob([]), undefined],
])("reads how the camera was held from a file with %s", async (_, file, orientation) => {
  expect(await getImageOrientation(file).catch(() => undefined)).toBe(orientation);
});

test("knows a photo that tells where it was taken", async () => {
  const place = [0x88, 0x25];
  const photos = [
    jpeg(exif(true, 26, place)),
    jpeg(APP0, exif(false, 26, place)),
    jpeg(exif(true, 6)),
    new Blob([]),
  ];
  expect(await Promise.all(photos.map(tellsPlace))).toEqual([true, true, false, false]);
});
