/*
 * Gives files to the sheet and the picture chooser of media/files.tsx and examines what they hand
 * over. Most files are made in memory, often with sharp; choose passes them to the browser's file
 * chooser, and chosen brings the kind and the bytes back to Node, where sharp can decode them
 * again. The page's log window.chosen links the two: choose empties it first, and chosen waits
 * until it holds exactly one entry. Other tests answer in place of the phone app, or pick files in
 * the Drive window.
 */
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import sharp, { type Sharp } from "sharp";
import type { AssetData } from "../src/core/assets/asset_data";
import { expectAccessible } from "./accessibility";
import { findChromium, newDevice } from "./chromium";
import type {} from "./workbench/media/files";
import { expect, testServed as test, type SharedPages } from "./shared_pages";

interface FileToChoose {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/**
 * Buffer.alloc fills with zeros, so such a file has a name, a type and a size but no content that
 * could be decoded.
 */
const file = (name: string, mimeType: string, bytes = 10): FileToChoose => ({
  name,
  mimeType,
  buffer: Buffer.alloc(bytes),
});

/** Each corner has its colour, so that one sees how it lies. */
async function photo(orientation: number, width = 60, height = 40, notes = {}): Promise<FileToChoose> {
  // x and y are 0 or 1 and pick the half: corner("lime", 1, 0) starts at 50% and 0%, which is the
  // upper right quarter.
  const corner = (fill: string, x: number, y: number) =>
    `<rect fill="${fill}" x="${x * 50}%" y="${y * 50}%" width="50%" height="50%"/>`;
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${[
    corner("red", 0, 0),
    corner("lime", 1, 0),
    corner("blue", 0, 1),
    corner("white", 1, 1),
  ].join("")}</svg>`;
  // The orientation is only written beside the pixels, which stay as drawn. With 5 to 8 a viewer
  // has to swap the sides, so 60x40 is shown as 40x60.
  const picture = sharp(Buffer.from(drawing)).withExif(notes).withMetadata({ orientation });
  const buffer = await picture.jpeg().toBuffer();
  return { name: `${orientation}.jpg`, mimeType: "image/jpeg", buffer };
}

/** Choose through the sheet, and get what came of it, with its bytes. */
async function choose(page: Page, files: FileToChoose[] | string) {
  // An entry left from an earlier choice would be taken for the new result, or make two entries,
  // for which chosen waits in vain.
  await page.evaluate(() => window.chosen.splice(0));
  await page.getByRole("button", { name: "Open" }).click();
  // The wait begins before the press and is awaited after it; otherwise the event could pass
  // before anybody listens.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: /^Browse/ }).click();
  await (await chooser).setFiles(files);
}

async function chosen(page: Page) {
  await page.waitForFunction(() => window.chosen.length === 1);
  const [kind, assets] = await page.evaluate(async () => {
    const [name, value] = window.chosen[0]!;
    // The value may be one asset or a list of them; flat makes a list of both.
    const list = [value].flat() as AssetData[];
    const read = async ({ assetUrl, fileSize, mimeType }: AssetData) => {
      const bytes = new Uint8Array(await (await fetch(assetUrl)).arrayBuffer());
      // A plain array of numbers goes through evaluate to Node, where Buffer.from turns it into
      // bytes again.
      return { fileSize, mimeType, bytes: [...bytes] };
    };
    return [name, await Promise.all(list.map(read))] as const;
  });
  return { kind, assets };
}

const openSheet = (shared: SharedPages) => shared.open("media/files.tsx#sheet");

test("photos lie upright for everybody, however the camera was held", async ({ shared }) => {
  const page = await openSheet(shared);
  const photos = await Promise.all([1, 2, 3, 4, 5, 6, 7, 8].map((orientation) => photo(orientation)));
  // An album takes at most three photos, so the eight orientations go in groups of three, three
  // and two.
  for (const group of [photos.slice(0, 3), photos.slice(3, 6), photos.slice(6)]) {
    await choose(page, group);
    const { assets } = await chosen(page);
    expect(assets).toHaveLength(group.length);
    for (const [index, { bytes, fileSize }] of assets.entries()) {
      expect(fileSize).toBe(bytes.length);
      const upright = sharp(Buffer.from(bytes));
      // A missing orientation means the same as 1: the pixels already lie as they should be seen.
      expect((await upright.metadata()).orientation ?? 1).toBe(1);
      // rotate without an angle turns the pixels as the orientation says. Node thus works out by
      // itself how the photo should lie, and size and corners must agree with what the page made.
      expect(await corners(upright)).toEqual(await corners(sharp(group[index]!.buffer).rotate()));
    }
  }
});

async function corners(image: Sharp): Promise<string[]> {
  const { data, info } = await image.raw().toBuffer({ resolveWithObject: true });
  const { width, height, channels } = info;
  // The raw pixels lie row by row, so in a picture 60 wide with 3 channels the pixel (5, 5) starts
  // at (5 * 60 + 5) * 3 = 915. Rounding each value to 0 or 1 hides the losses of JPEG: 250, 4, 9
  // becomes "100", which is red.
  const at = (x: number, y: number) =>
    [...data.subarray((y * width + x) * channels).subarray(0, 3)]
      .map((value) => Math.round(value / 255))
      .join("");
  // Five pixels in from the edges is well inside each quarter, away from the middle lines where
  // JPEG mixes the colours. The size comes first, so that swapped sides are noticed too.
  return [`${width}x${height}`, at(5, 5), at(width - 5, 5), at(5, height - 5), at(width - 5, height - 5)];
}

test("a photo doesn't tell where it was taken", async ({ shared }) => {
  const page = await openSheet(shared);
  const place = { IFD3: { GPSLatitudeRef: "N", GPSLatitude: "51/1 30/1 0/1" } };
  const home = await photo(1, 60, 40, place);
  // The photo has to carry its notes at first, or their absence at the end would prove nothing.
  expect((await sharp(home.buffer).metadata()).exif?.length).toBeGreaterThan(100);
  await choose(page, [home]);
  const { assets } = await chosen(page);
  const { exif, width, height } = await sharp(Buffer.from(assets[0]!.bytes)).metadata();
  // The size is compared as well: a photo this small loses its notes but isn't scaled.
  expect({ exif, width, height }).toEqual({ exif: undefined, width: 60, height: 40 });
});

test("a huge photo becomes small, and a see-through one stays so", async ({ shared }) => {
  const page = await openSheet(shared);
  const drawing = sharp({ create: { width: 5000, height: 1000, channels: 4, background: "#ff000080" } });
  await choose(page, [
    await photo(6, 8000, 6000),
    { name: "drawing.png", mimeType: "image/png", buffer: await drawing.png().toBuffer() },
  ]);
  const { assets } = await chosen(page);
  const [huge, seeThrough] = await Promise.all(
    assets.map(({ bytes }) => sharp(Buffer.from(bytes)).metadata()),
  );
  // Orientation 6 makes the upright photo 6000x8000. The longer side shrinks to 2048, so the other
  // becomes 6000 * 2048 / 8000 = 1536.
  expect(huge).toMatchObject({ format: "jpeg", width: 1536, height: 2048 });
  // 1000 * 2048 / 5000 is 409.6, rounded to 410. It has to remain a PNG, since JPEG knows no
  // transparency.
  expect(seeThrough).toMatchObject({ format: "png", width: 2048, height: 410, hasAlpha: true });
});

test("a photo stays when the card is taken out from which it came", async ({ servedPieces }) => {
  const card = await mkdtemp(join(tmpdir(), "kivora-card-"));
  const path = join(card, "bean.jpg");
  const { buffer } = await photo(1);
  await writeFile(path, buffer);
  // The browser of the other tests gets copies of the files that it chooses.
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await (await newDevice(browser, {})).newPage();
    await page.goto(`${(await servedPieces.serviceOf("media/files.tsx")).url}/#sheet`);
    // A path instead of a buffer, so that the page's file depends on the one on the disk.
    await choose(page, path);
    // The choice must have come through before the folder goes. chosen fetches the bytes only
    // after that, so they can't be read from the card any more.
    await page.waitForFunction(() => window.chosen.length === 1);
    await rm(card, { recursive: true });
    const { assets } = await chosen(page);
    expect(assets[0]!.bytes).toEqual([...buffer]);
  } finally {
    await browser.close();
  }
});

const image = await photo(1);
/**
 * Keeps the name and type of a JPEG while the content is none, so it is found out only when it is
 * decoded.
 */
const broken = { ...image, buffer: Buffer.from("<html>") };
const video = file("film.mp4", "video/mp4");
/**
 * One byte more than 100,000, which is the 0.1 MB that the alert names.
 */
const long = file("long.mp4", "video/mp4", 100_001);
const tune = file("tune.mp3", "audio/mpeg");

/**
 * Each row has a name, the files, the kind and number of assets that should come through, and a
 * part of the alert. Photos win over a video even if it comes first, and of four photos three
 * remain.
 */
const MIXTURES = [
  ["a video and two photos", [video, image, image], "images", 2, "mixture of photos, videos"],
  ["two videos", [video, file("more.mp4", "video/mp4")], "video", 1, "mixture of photos, videos"],
  ["too many photos", [image, image, image, image], "images", 3, "Albums can only have 3 photos."],
  ["a photo that can't be read", [image, broken], "images", 1, "The file may be damaged."],
  ["a drawing with script", [tune, file("a.svg", "image/svg+xml")], "audio", 1, "not supported"],
  ["a video that is too large", [image, long], "images", 1, "to upload to Kivora is 0.1 MB."],
] as const;

test("of files that don't go together only what fits comes through, and an alert tells why", async ({
  shared,
}) => {
  const page = await openSheet(shared);
  for (const [name, files, kind, count, alert] of MIXTURES) {
    await choose(page, [...files]);
    await page.getByText(alert).waitFor();
    const result = await chosen(page);
    // The name is compared along with the result only so that a failure shows which row it was.
    expect([name, result.kind, result.assets.length]).toEqual([name, kind, count]);
    await page.getByRole("button", { name: "OK" }).press("Enter");
    // The first two rows have the same alert. If the old one still stood there, the next round
    // would take it for its own.
    await page.getByText(alert).waitFor({ state: "detached" });
  }
});

test("a file that the phone app can't hand over doesn't cost the others", async ({ shared }) => {
  const userAgent = "Mozilla/5.0 KivoraIOSWebview";
  const page = await shared.open("media/files.tsx#sheet", { userAgent });
  await page.evaluate(() => {
    const photo = (assetUrl: string, type = "png") => ({
      assetUrl,
      mimeType: `image/${type}`,
      fileName: `a.${type}`,
      fileSize: 8,
    });
    const picture = Object.assign(document.createElement("canvas"), { width: 3, height: 2 }).toDataURL();
    // The first address leads to no picture and causes the alert. The other two hold the same
    // readable PNG, but the last claims to be HEIC and is therefore handed over as a JPEG.
    const assets = [photo("/images/none.png"), photo(picture), photo(picture, "heic")];
    const postMessage = ({ messageId }: { messageId: string }) =>
      nativeBridgeMessageHandler.respond(messageId, { assets });
    Object.assign(window, { webappBridge: { messageHandlers: { file: { postMessage } } } });
    nativeBridgeMessageHandler.register({ file: ["openChooser"] });
  });
  await page.getByRole("button", { name: "Open" }).click();
  await page.getByRole("button", { name: /^Browse/ }).click();
  await page.getByText("Upload Error Occurred").waitFor();
  // Other browsers can't show what iPhones take.
  expect((await chosen(page)).assets).toMatchObject([{ mimeType: "image/png" }, { mimeType: "image/jpeg" }]);
});

test("a chooser that is closed without a choice leaves the sheet as it was", async ({ shared }) => {
  const page = await openSheet(shared);
  await page.getByRole("button", { name: "Open" }).click();
  await expectAccessible(page);
  // Nobody listens for the chooser, so the browser closes it by itself.
  await page.getByRole("button", { name: /^Browse/ }).click();
  // disabled: false waits until the button can be pressed again, which shows that the sheet has
  // noticed the closed chooser.
  await page.getByRole("button", { name: /^Browse/, disabled: false }).waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: /^Browse/ }).waitFor({ state: "detached" });
});

test("a picture of a person becomes small and upright, and is nothing but a picture", async ({ shared }) => {
  const page = await shared.open("media/files.tsx#picture");
  const choosePicture = async (picture: FileToChoose) => {
    const chooser = page.waitForEvent("filechooser");
    await page.getByRole("button", { name: "Select from Computer" }).click();
    await (await chooser).setFiles([picture]);
  };
  await choosePicture(file("wave.gif", "image/gif"));
  await page.getByText("Sorry, this file type is not supported.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await expect.poll(() => page.evaluate(() => window.chosen)).toEqual([["error"]]);

  // Noise can hardly be compressed, so this JPEG is far larger than a usual photo of its size and
  // puts the limit below to the test.
  const noise = sharp({
    create: {
      width: 1500,
      height: 1000,
      channels: 3,
      background: "gray",
      noise: { type: "gaussian", mean: 128, sigma: 60 },
    },
  });
  const buffer = await noise.withMetadata({ orientation: 6 }).jpeg({ quality: 95 }).toBuffer();
  await choosePicture({ name: "me.jpg", mimeType: "image/jpeg", buffer });
  await page.waitForFunction(() => window.photo.url);
  const dataUrl = await page.evaluate(() => window.photo.url!);
  // The limit counts the characters of the data URL. Base64 needs 4 characters for 3 bytes, so the
  // picture itself has at most about 318,750 bytes.
  expect(dataUrl.length).toBeLessThanOrEqual(425_000);
  const { width, height } = await sharp(Buffer.from(dataUrl.split(",")[1]!, "base64")).metadata();
  // 1500x1000 with orientation 6 stands upright as 1000x1500, and shrinking must keep that ratio
  // of 2 to 3.
  expect(width / height).toBeCloseTo(2 / 3);
});

/** Picks files in the Drive that the local service plays. */
async function pickInDrive(page: Page, names: string[]): Promise<void> {
  const accounts = page.waitForEvent("popup");
  await page
    .getByRole("button", { name: /Google Drive/ })
    .first()
    .click();
  await (await accounts).getByRole("button", { name: /Priya/ }).click();
  const drive = page.frameLocator("iframe[title='Google Drive']");
  for (const name of names) await drive.getByLabel(name).check();
  // An empty list of names means that the picker is left with Cancel.
  await drive.getByRole("button", { name: names.length ? "Select" : "Cancel" }).click();
}

test("files come from Google Drive, its own documents as PDF", async ({ shared }) => {
  const page = await openSheet(shared);
  await page.getByRole("button", { name: "Open" }).click();
  await pickInDrive(page, []);
  // After a cancelled picker the sheet must be usable again, so that it can be closed and opened
  // for the real choice.
  await page.getByRole("button", { name: /^Browse/, disabled: false }).waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Open" }).click();
  // Nobody has said who they are here, so everybody is asked for their own files.
  await pickInDrive(page, ["Garden plan"]);
  const { kind, assets } = await chosen(page);
  expect(kind).toBe("pdf");
  expect(assets[0]!.mimeType).toBe("application/pdf");
  expect(Buffer.from(assets[0]!.bytes.slice(0, 5)).toString()).toBe("%PDF-");
  // The third part of the entry still tells where the file came from and that it was a Drive
  // document before it became a PDF.
  await expect
    .poll(() => page.evaluate(() => window.chosen[0]![2]))
    .toEqual(["source_webapp-google-drive-picker", "original-type_application/vnd.google-apps.document"]);
});

test("what Drive refuses to hand over is told, and never becomes an empty file", async ({ shared }) => {
  const page = await openSheet(shared);
  await page.getByRole("button", { name: "Open" }).click();
  await pickInDrive(page, ["Locked by the school"]);
  await page.getByText("The domain administrators have disabled Drive apps.").waitFor();
  await expect.poll(() => page.evaluate(() => window.chosen)).toEqual([]);
});

test("the button of the upload screen hands over what was picked, if it is of one kind", async ({
  shared,
}) => {
  const page = await shared.open("media/files.tsx#drive");
  await pickInDrive(page, ["Bean diary.pdf", "Snails.jpg"]);
  await expect.poll(() => page.evaluate(() => window.chosen.map(([name]) => name))).toHaveLength(3);
  const heard = await page.evaluate(() => window.chosen);
  // toMatchObject wants arrays of equal length, so the PDF isn't among the files: "mixture" is
  // reported first, then the photo alone is handed over.
  expect(heard).toMatchObject([["processing"], ["mixture"], ["files", { files: [{ name: "Snails.jpg" }] }]]);
});

test("a photo library that is refused says why, and lets one go on", async ({ pieces }) => {
  const userAgent = "Mozilla/5.0 KivoraIOSWebview";
  // The page has a clock of its own because the test moves its timers on by 2000 ms before it
  // presses OK.
  const page = await pieces.open("media/files.tsx", "sheet", { userAgent, hasOwnClock: true });
  await page.evaluate(() => {
    const refusal = {
      kind: "error",
      errorCode: "permissionDenied",
      namespace: "file",
      action: "openChooser",
    };
    const postMessage = ({ messageId }: { messageId: string }) =>
      nativeBridgeMessageHandler.respond(messageId, refusal);
    Object.assign(window, { webappBridge: { messageHandlers: { file: { postMessage } } } });
    nativeBridgeMessageHandler.register({ file: ["openChooser"] });
  });
  await page.getByRole("button", { name: "Open" }).click();
  await page.getByRole("button", { name: /^Photo/ }).click();
  await page.getByText("Storage Access Required").waitFor();
  await page.clock.runFor(2000);
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("button", { name: /^Photo/, disabled: false }).waitFor();
});
