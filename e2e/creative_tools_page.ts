import { strToU8, zipSync } from "fflate";
import type { Page } from "playwright-core";
import { expect } from "vitest";
import type { SavedObject } from "../src/canvas";
import type { CanvasUploadData, PageUploadData } from "../src/creative_tools/host";
import type { ItemRecord } from "../src/core/records/item";
import type { CanvasUploadManifest } from "../src/core/records/item_upload";
import { DEMO } from "../service/people/demo";
import { startSession } from "../service/sessions";
import { Caller } from "../service/test_service";
import type { DeviceOptions } from "./chromium";
import { pass } from "./post_page";
import type { ServedPieces } from "./served_piece";
import { testServed } from "./shared_pages";
// Only its types: the module runs in the page.
import type {} from "./workbench/creative_tools/editor";

export { expect };

const PIECE = "creative_tools/editor.tsx";

type Point = [x: number, y: number];

const DEVICE = { viewport: { width: 1024, height: 768 } };
const STUDENT = { person: DEMO.student, role: "student" };

/** A student of the demo school, in an editor that nothing surrounds. */
export async function openEditor(
  pieces: ServedPieces,
  attributes: object = {},
  options: DeviceOptions = {},
): Promise<Page> {
  const page = await pieces.open(PIECE, "", { ...DEVICE, ...options });
  await signIn(page, pieces, STUDENT.person);
  await show(page, attributes);
  return page;
}

async function signIn(page: Page, pieces: ServedPieces, person: string): Promise<void> {
  await page.waitForFunction(() => "editorHost" in window);
  await page.evaluate(noteWords);
  if ((await page.evaluate(() => editorHost.personId)) === person) return;
  const { service } = await pieces.serviceOf(PIECE);
  const token = startSession(service, { personId: person, method: "password" });
  await page.evaluate(([authToken, id]) => editorHost.signIn(authToken, id), [token, person] as const);
}

export interface SharedEditor {
  open(attributes?: object, person?: typeof STUDENT): Promise<Page>;
}

/** `test("…", async ({ editor }) => { const page = await editor.open(); … })`: the same, in a page that tests share. */
export const test = testServed.extend("editor", ({ shared, servedPieces }): SharedEditor => ({
  async open(attributes = {}, { person, role } = STUDENT) {
    const page = await shared.open(PIECE, DEVICE);
    await signIn(page, servedPieces, person);
    await show(page, attributes, role);
    return page;
  },
}));

/** Opens the editor, also for another time. */
export async function show(page: Page, attributes: object = {}, role = "student"): Promise<void> {
  await page.evaluate(([host, currentRole]) => editorHost.open(host, currentRole), [
    attributes,
    role,
  ] as const);
  await waitForPage(page);
}

/** The page is on screen and can be worked on. */
export async function waitForPage(page: Page): Promise<void> {
  await page.locator('[data-testid=":green-check"]:not([aria-disabled])').waitFor();
}

export async function stroke(page: Page, ...points: Point[]): Promise<void> {
  await page.mouse.move(...points[0]);
  await page.mouse.down();
  for (const point of points.slice(1)) await page.mouse.move(...point, { steps: 8 });
  await page.mouse.up();
}

declare global {
  var saidWords: string[];
}

/** What the editor says for a moment is gone before a busy machine looks for it. */
function noteWords(): void {
  const isNoting = "saidWords" in globalThis;
  globalThis.saidWords = [];
  if (isNoting) return;
  new MutationObserver((changes) => {
    for (const { target, addedNodes } of changes) {
      for (const node of addedNodes.length ? addedNodes : [target]) saidWords.push(node.textContent ?? "");
    }
  }).observe(document.body, { childList: true, characterData: true, subtree: true });
}

/** The editor has said so since it was opened. */
export const hasSaid = (page: Page, words: string) =>
  page.waitForFunction((text) => saidWords.some((said) => said.includes(text)), words);

export const press = (page: Page, testId: string) => page.getByTestId(testId).click();

export async function addPhoto(page: Page, buffer: Buffer, mimeType = "image/jpeg"): Promise<void> {
  const chooser = page.waitForEvent("filechooser");
  await press(page, ":add-photo-menu");
  await press(page, ":add-file");
  await (await chooser).setFiles({ name: "photo", mimeType, buffer });
}

/** Presses Done and answers what the host gets. While a file is on its way the editor only says so: then people press again. */
export async function finish(page: Page): Promise<CanvasUploadData> {
  const notice = page.getByRole("dialog", { name: "We're uploading your post" });
  for (;;) {
    // Presses that follow each other fast count as one.
    await pass(page, 500);
    await press(page, ":green-check");
    await expect.poll(async () => (await isFinished(page)) || (await notice.isVisible())).toBe(true);
    if (await isFinished(page)) break;
    await notice.getByRole("button").click();
  }
  return (await page.evaluate(() =>
    JSON.parse(JSON.stringify(editorHost.finished!.canvasItemData)),
  )) as CanvasUploadData;
}

const isFinished = (page: Page) => page.evaluate(() => Boolean(editorHost.finished));

/** What is on a page, without the invisible mark of its area. */
export function objectsOn({ sortedPageIds, pages }: CanvasUploadData, index = 0): SavedObject[] {
  const { objects } = (pages[sortedPageIds[index]] as PageUploadData).fabricData;
  return objects.filter(({ kivoraImplicitBounds }) => !kivoraImplicitBounds);
}

/** Presses Done, and lets the work go on. */
export async function look(page: Page, index = 0): Promise<SavedObject[]> {
  const post = await finish(page);
  await page.evaluate(() => (editorHost.finished = undefined));
  return objectsOn(post, index);
}

/** Stores the post, as the journal does with what the editor gives it, and answers it as it is loaded for editing. */
export async function storePost(
  pieces: ServedPieces,
  { sortedPageIds, pages, deletedPages }: CanvasUploadData,
  item: Partial<ItemRecord> = {},
): Promise<ItemRecord> {
  const running = await pieces.serviceOf(PIECE);
  // In this class students don't edit what they have posted.
  const personId = item.item_id ? DEMO.teacher : DEMO.student;
  const caller = new Caller(running, startSession(running.service, { personId, method: "password" }));
  const entries: Record<string, Uint8Array> = {};
  const manifest: CanvasUploadManifest = {
    item_id: item.item_id ?? crypto.randomUUID(),
    class_id: DEMO.readingClub,
    item_primary_type: "collection",
    sorted_item_page_ids: sortedPageIds,
    pages: Object.fromEntries(deletedPages.map((pageId) => [pageId, { action: "delete" }])),
    files: {},
  };
  for (const [pageId, page] of Object.entries(pages)) {
    if (page.action === "keep") {
      manifest.pages[pageId] = page;
      continue;
    }
    const { width, height, captionData, videoData } = page;
    const [image, canvas] = [`image_${pageId}`, `canvas_${pageId}`];
    entries[`${image}.jpg`] = Buffer.from(page.compositeImageDataUrl!.split(",")[1], "base64");
    entries[`${canvas}.json`] = strToU8(JSON.stringify(page.fabricData, withoutAddresses));
    manifest.files[image] = { file_name: `${image}.jpg`, width, height, action: "update" };
    manifest.files[canvas] = { file_name: `${canvas}.json`, action: "update" };
    manifest.pages[pageId] = {
      action: "update",
      composite_image_file_key: image,
      composite_image_map: { compositeImageMap: page.compositeImageMap },
      canvas_json_file_key: canvas,
      link_ref_id: page.linkRefId,
      video_id: videoData?.videoId,
      caption: captionData.text,
      audio_caption_id: captionData.audioId,
      audio_caption_duration: captionData.audioCaptionDuration,
    };
  }
  entries["item.json"] = strToU8(JSON.stringify(manifest));
  const type = item.item_id ? "update_item" : "new_item";
  const reply = await caller.fetch(`/api/item/add_zip?type=${type}`, {
    method: "POST",
    headers: { "content-type": "application/zip" },
    body: new Uint8Array(zipSync(entries, { level: 0 })),
  });
  const posted = (await reply.json()) as { status: string; response: ItemRecord };
  if (posted.status !== "OK") throw new Error(`The post was refused: ${JSON.stringify(posted)}`);
  const stored = await caller.get<{ item: ItemRecord }>("/api/item_v2", {
    item_id: posted.response.item_id,
    load_content: 1,
  });
  return stored.response.item;
}

/** The service knows files by their storage ids. */
function withoutAddresses(key: string, value: unknown): unknown {
  return ["src", "audioSrc", "videoSrc"].includes(key) ? undefined : value;
}
