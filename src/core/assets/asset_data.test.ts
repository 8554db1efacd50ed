/*
 * Pins down how media types, file names and data URLs are read, above all at the edges: types that
 * are not known, malformed URLs and addresses with misleading dots. The tables call the functions
 * directly, without a server or a page.
 */
import { afterEach, expect, test, vi } from "vitest";
import { AssetOrigin, createAssetFileName } from "./asset_data";
import { getBlobFromDataUrl } from "./data_urls";
import {
  getAssetTypeFromMimeType,
  getFileExtensionFromMimeType,
  getMimeTypeFromUrl,
  isDataUrl,
} from "./file_types";

afterEach(() => vi.unstubAllGlobals());

// Without a type the name has no ending and no dot either.
test.each([
  [AssetOrigin.PdfUpload, "application/vnd.google-apps.document", "web_pdf_upload.pdf"],
  [AssetOrigin.ImageUpload, "image/jpeg", "web_image_upload.jpg"],
  [AssetOrigin.AudioUpload, "audio/mpeg", "web_audio_upload.mpeg"],
  [AssetOrigin.FileUpload, undefined, "web_file_upload"],
])("a file from %s of type %s is named %s", (origin, mimeType, name) => {
  expect(createAssetFileName(origin, mimeType)).toBe(name);
});

test("types that no list holds are files", () => {
  expect(getAssetTypeFromMimeType("application/vnd.google-apps.presentation")).toBe("pdf");
  expect(getAssetTypeFromMimeType("image/heic")).toBe("file");
  expect(getFileExtensionFromMimeType("")).toBeNull();
});

// The malformed ones lack the comma before the data or name a charset without a value. A long
// payload has to pass as well.
test.each([
  ["data:image/png;base64,iVBORw0KGgo=", true],
  [`data:image/jpeg;base64,${"A".repeat(5000)}`, true],
  ["data:text/plain;charset=utf-8,Hello%20there", true],
  ["data:image/png;base64", false],
  ["data:text/plain;charset=,x", false],
  ["https://kivora.test/x.png", false],
  ["base64", false],
  [undefined, false],
])("%.40s is a data URL: %s", (text, expected) => {
  expect(isDataUrl(text)).toBe(expected);
});

// The dots in the folder `a.b` and in the signature must not be taken for the file's ending, and
// capitals don't matter. `song.mp3` gives undefined, a name without an ending null.
test.each([
  ["data:image/png;base64,iVBORw0KGgo=", "image/png"],
  ["https://files.kivora.test/a.b/photo.PNG?signature=x.y", "image/png"],
  ["https://files.kivora.test/song.mp3", undefined],
  ["photo", null],
])("the type of %s is %s", (url, type) => {
  expect(getMimeTypeFromUrl(url)).toBe(type);
});

test("a data URL gives back its bytes", async () => {
  const blob = getBlobFromDataUrl("data:image/png;base64,/+8A");
  expect(blob.type).toBe("image/png");
  // Bytes above 127 would change if the content were treated as text on the way.
  expect([...new Uint8Array(await blob.arrayBuffer())]).toEqual([255, 239, 0]);
});
