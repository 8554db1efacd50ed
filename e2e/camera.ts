import { mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "playwright-core";
import QRCode from "qrcode";
import { findChromium, newDevice } from "./chromium";
import type { Kivora } from "./kivora";

const [WIDTH, HEIGHT] = [640, 480];
const [BLACK, WHITE, NO_COLOR] = [16, 235, 128];

/** What a camera sees that is held before a printed code: a film of one picture in the form that Chromium plays. */
function filmOf(text: string): Buffer {
  const { size, data } = QRCode.create(text).modules;
  const scale = Math.floor((HEIGHT - 80) / size);
  const [left, top] = [WIDTH, HEIGHT].map((side) => Math.floor((side - size * scale) / 2));
  const luma = Buffer.alloc(WIDTH * HEIGHT, WHITE);
  for (let y = 0; y < size * scale; y++) {
    for (let x = 0; x < size * scale; x++) {
      const isDark = data[Math.floor(y / scale) * size + Math.floor(x / scale)];
      if (isDark) luma[(top! + y) * WIDTH + left! + x] = BLACK;
    }
  }
  const frame = Buffer.concat([Buffer.from("FRAME\n"), luma, Buffer.alloc((WIDTH * HEIGHT) / 2, NO_COLOR)]);
  return Buffer.concat([
    Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\n`),
    frame,
    frame,
  ]);
}

/** Opens Kivora on a device whose camera sees the code. The person may refuse it. */
export async function withCamera(
  kivora: Kivora,
  { path, code, isRefused = false }: { path: string; code: string; isRefused?: boolean },
  work: (page: Page) => Promise<void>,
): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), "kivora-camera-"));
  const film = join(folder, "code.y4m");
  await writeFile(film, filmOf(code));
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      "--use-fake-device-for-media-stream",
      `--use-file-for-fake-video-capture=${film}`,
      ...(isRefused ? [] : ["--use-fake-ui-for-media-stream"]),
    ],
  });
  try {
    const page = await (await newDevice(browser, { baseURL: kivora.url })).newPage();
    page.on("pageerror", (error) => kivora.pageErrors.push(error));
    await page.goto(path);
    await work(page);
  } finally {
    await browser.close();
    await rm(folder, { recursive: true, force: true });
  }
}
