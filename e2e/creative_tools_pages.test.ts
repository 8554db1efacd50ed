/*
 * Works with posts of several pages in a browser: adding, copying, moving and deleting them, and
 * undoing across them. Most tests tell pages apart by their number of strokes: `openPages` draws
 * one on the first page, two on the second and so on, and `strokes` reads the counts back from the
 * finished post. Whoever reads a post and goes on must clear `editorHost.finished`, or the next
 * `finish` would take the old result for the new one. Several tests hold back a request by a
 * promise or a stored callback, to act while something is still loading.
 */
import type { Page } from "playwright-core";
import type { CanvasUploadData, PageUploadData } from "../src/creative_tools/host";
import {
  expect,
  finish,
  objectsOn,
  openEditor,
  press,
  show,
  stroke,
  test,
  waitForPage,
} from "./creative_tools_page";
import { pass } from "./post_page";

/**
 * The label holds the position of the page, not its identity: a page that is moved to the front
 * becomes "View Page 1".
 */
const currentPage = (page: Page) => page.locator('[aria-current="page"]').getAttribute("aria-label");

/**
 * Counts the entries in the drawer of pages, so the drawer has to be open.
 */
const pageCount = (page: Page) => page.getByTestId(":select-page").count();

async function addPage(page: Page): Promise<void> {
  // Counted before the press: with two pages there, the label to wait for is "View Page 3".
  const count = await pageCount(page);
  await press(page, ":add-page");
  await page.getByLabel(`View Page ${count + 1}`).waitFor();
  await waitForPage(page);
}

/** How many strokes each page has, in the order of the pages. */
async function strokes(page: Page): Promise<number[]> {
  const post = await finish(page);
  // Without this a later `finish` would find `finished` still set and return this post again.
  await page.evaluate(() => (editorHost.finished = undefined));
  return strokesOf(post);
}

/**
 * Expects pages with their full data, as the cast says. A page without a drawing counts as 0.
 */
function strokesOf({ sortedPageIds, pages }: CanvasUploadData): number[] {
  return sortedPageIds.map((pageId) => {
    const { objects } = (pages[pageId] as PageUploadData).fabricData;
    // Strokes lie inside groups, and a page may have more than one: groups with two strokes and
    // one stroke count as 3.
    return objects.filter(({ type }) => type === "group").flatMap((layer) => layer.objects ?? []).length;
  });
}

/** Pages with one, two and so on strokes, the last of them on screen. */
async function openPages(page: Page, count: number): Promise<void> {
  // Opens the drawer, which `addPage` and `pageCount` rely on.
  await press(page, ":view-multipage-nav");
  for (let number = 1; number <= count; number++) {
    if (number > 1) await addPage(page);
    for (let line = 0; line < number; line++) {
      // The lines are 40 apart: the third page gets them at 250, 290 and 330.
      await stroke(page, [300, 250 + 40 * line], [500, 250 + 40 * line]);
      // What follows at once belongs to the same step.
      await pass(page, 250);
    }
  }
}

/**
 * Waits until the page can be worked on again, as a step may first bring another page on screen.
 */
const undo = async (page: Page) => {
  await page.keyboard.press("Control+z");
  await waitForPage(page);
};

test("undo goes back over all pages, to the page that it changes", async ({ editor }) => {
  const page = await editor.open();
  // Leaves four steps to undo: a stroke, the new page, and two strokes on it.
  await openPages(page, 2);
  await page.getByLabel("View Page 1").click();
  await waitForPage(page);
  await undo(page);
  // Page 1 was on screen, but the latest step belongs to page 2, so Undo goes there and takes its
  // second stroke.
  expect([await currentPage(page), await strokes(page)]).toEqual(["View Page 2", [1, 1]]);
  await undo(page);
  await undo(page);
  // The first of these two steps removes the last stroke of page 2, the second the page itself.
  expect([await pageCount(page), await strokes(page)]).toEqual([1, [1]]);
  await undo(page);
  expect(await strokes(page)).toEqual([0]);
  // One redo for each of the four steps that were undone.
  for (let step = 0; step < 4; step++) {
    await page.keyboard.press("Control+y");
    await waitForPage(page);
  }
  expect([await currentPage(page), await strokes(page)]).toEqual(["View Page 2", [1, 2]]);
});

test("what somebody does at once after Undo finds the page as it is then", async ({ editor }) => {
  const page = await editor.open();
  await openPages(page, 2);
  /** Faster than anything can be drawn. */
  const pressAll = (...labels: string[]) =>
    page.evaluate((buttons) => {
      // All clicks happen within one task of the browser, so nothing is drawn between them, and
      // unlike Playwright's own click this one doesn't wait for a button to be ready.
      for (const label of buttons) document.querySelector<HTMLElement>(`[aria-label="${label}"]`)!.click();
    }, labels);
  // Both strokes of page 2 go, which leaves [1, 0], and page 1 is asked for at once.
  await pressAll("Undo", "Undo", "View Page 1");
  await stroke(page, [300, 400], [500, 400]);
  // Keeps the two new strokes separate steps. Taken as one, the single Undo below would remove
  // both.
  await pass(page, 250);
  await stroke(page, [300, 450], [500, 450]);
  await pressAll("Undo", "Upload");
  const post = await page.waitForFunction(() => editorHost.finished?.canvasItemData);
  // Page 1 had one stroke, got two and lost one again.
  expect(strokesOf((await post.jsonValue())!)).toEqual([2, 0]);
});

test("each press on Undo counts, also while a photo of the page is still on its way", async ({ editor }) => {
  const page = await editor.open();
  // Already resolved, so the photo loads without delay at first. The handler reads the variable at
  // each request, and that lets the test hold back later ones.
  let photoComes = Promise.resolve();
  await page.route("**/slow.svg", async (route) => {
    await photoComes;
    const body = '<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10"/>';
    // `no-store` makes the browser ask again when the page comes back. From its cache the photo
    // would be there at once.
    await route.fulfill({ body, contentType: "image/svg+xml", headers: { "cache-control": "no-store" } });
  });
  await page.evaluate(() => {
    const photo = {
      type: "image",
      src: "/slow.svg",
      src_S3id: "slow",
      left: 0,
      top: 0,
      width: 10,
      height: 10,
    };
    const pages = [[photo], []].map((objects, index) => ({
      item_page_id: `item_page.${index}`,
      canvas_json: { backgroundColor: "#ffffff", objects },
    }));
    return editorHost.open({ editedItem: { item_id: "item.slow", pages: { objects: pages } } });
  });
  await waitForPage(page);
  await press(page, ":pen-tool");
  for (const y of [200, 300, 400]) {
    await stroke(page, [300, y], [500, y]);
    await pass(page, 250);
  }
  // Leaves page 1, so that undoing its strokes has to load it again.
  await page.getByLabel("View Page 2").click();
  await waitForPage(page);

  let letPhotoCome = () => {};
  // The promise runs its function at once, so `letPhotoCome` is set before the next line. From
  // here on requests for the photo wait.
  photoComes = new Promise((resolve) => (letPhotoCome = resolve));
  await press(page, ":undo-button");
  // Page 1 is already the current one while its photo is missing, and the second press falls into
  // that time.
  await expect.poll(() => currentPage(page)).toBe("View Page 1");
  await press(page, ":undo-button");
  letPhotoCome();
  await waitForPage(page);
  const [, drawing, ...others] = objectsOn(await finish(page));
  // Three strokes less two presses leave one. Nothing may follow the drawing, and the photo stands
  // before it.
  expect([drawing.objects!.length, others]).toEqual([1, []]);
});

test("pages are copied, moved and taken away with all that is on them", async ({ editor }) => {
  const page = await editor.open();
  await openPages(page, 3);
  await press(page, ":page-actions");
  const duplicate = page.getByTestId(":page-duplicate-button");
  const { x, width } = (await duplicate.boundingBox())!;
  // The menu has to end within the window, which is 1024 wide.
  expect(x + width).toBeLessThan(1024);
  await page.keyboard.press("Escape");
  await duplicate.waitFor({ state: "detached" });
  // Works only if closing the menu gave the focus back to its button: Enter then opens it again.
  await page.keyboard.press("Enter");
  await duplicate.click();
  await page.getByLabel("View Page 4").waitFor();
  await waitForPage(page);
  // The copy of page 3 comes right after it, with its three strokes.
  expect(await strokes(page)).toEqual([1, 2, 3, 3]);

  const first = (await page.getByLabel("View Page 1").boundingBox())!;
  const last = (await page.getByLabel("View Page 4").boundingBox())!;
  // Takes hold inside the entry, not at its corner, and drops it near the upper edge of the first
  // one.
  await page.mouse.move(last.x + 40, last.y + 20);
  await page.mouse.down();
  await page.mouse.move(first.x + 40, first.y + 10, { steps: 10 });
  await page.mouse.up();
  // Waits for `attached` only, as the announcement needn't be visible.
  await page.getByText("Page 1 of 4", { exact: true }).waitFor({ state: "attached" });
  await expect.poll(() => currentPage(page)).toBe("View Page 1");
  expect(await strokes(page)).toEqual([3, 1, 2, 3]);

  await press(page, ":zoom-button");
  const zoomIn = page.getByRole("button", { name: "Zoom in" });
  // The zoom button is counted below: it must be gone once another page is on screen.
  await zoomIn.click();
  await page.getByLabel("View Page 2").click();
  await waitForPage(page);
  // Another page is shown whole.
  await expect.poll(() => zoomIn.count()).toBe(0);
  // The keyboard is at the page.
  await page.keyboard.press("Shift+Delete");
  // Page 2 of [3, 1, 2, 3] is deleted, the one with a single stroke.
  await expect.poll(() => pageCount(page)).toBe(3);
  await waitForPage(page);
  expect(await strokes(page)).toEqual([3, 2, 3]);

  // A hand may still lie on the page.
  await page.mouse.move(300, 600);
  // The button stays down until after the deletion, which must work in the middle of a stroke too.
  await page.mouse.down();
  await page.mouse.move(400, 600, { steps: 3 });
  await page.getByLabel("View Page 2").focus();
  await page.keyboard.press("Shift+Delete");
  await page.mouse.up();
  await expect.poll(() => pageCount(page)).toBe(2);
});

test("pages change places also while a picture is still on its way", async ({ editor }) => {
  const page = await editor.open();
  let failPicture = () => {};
  // Leaves the request unanswered and keeps a way to make it fail. Each new request replaces the
  // callback, so it ends the latest one.
  await page.route("**/slow.png", (route) => void (failPicture = () => void route.abort()));
  await page.evaluate(() => {
    const photo = { type: "image", src: "/slow.png", src_S3id: "slow", width: 100, height: 100 };
    const pages = [1, 2].map((number) => ({
      item_page_id: `item_page.${number}`,
      canvas_json: { backgroundColor: "#ffffff", objects: [photo] },
    }));
    return editorHost.open({ editedItem: { item_id: "item.slow", pages: { objects: pages } } });
  });
  const first = (await page.locator("[data-page='item_page.1']").boundingBox())!;
  // The drag goes upwards, from 100 below the top of the first entry to 10 below it, and brings
  // `item_page.2` to the front.
  await page.mouse.move(first.x + 40, first.y + 100);
  await page.mouse.down();
  await page.mouse.move(first.x + 40, first.y + 10, { steps: 10 });
  await page.mouse.up();
  // Reads the ids in the order of the list, since the labels are numbered anew after a move and
  // would look the same.
  const order = () => page.locator("[data-page]").evaluateAll((rows) => rows.map((row) => row.dataset.page));
  await expect.poll(order).toEqual(["item_page.2", "item_page.1"]);
  // The page that was moved comes on screen as soon as the other one is there.
  failPicture();
  await expect.poll(() => currentPage(page)).toBe("View Page 1");
});

test("the drawer opens at the page on screen", async ({ editor }) => {
  // The last two characters of each id become a number from 10 to 29, which keeps the length of a
  // UUID. The page at index 15 ends in 25 and is labelled "View Page 16".
  const pages = Array.from({ length: 20 }, (_, index) => ({
    id: `item_page.${crypto.randomUUID().slice(0, -2)}${index + 10}`,
    fabricData: { backgroundColor: "#ffffff", objects: [] },
  }));
  const recoveredAutosaveData = { pageData: pages, currentPageId: pages[15].id };
  const page = await editor.open({ recoveredAutosaveData });
  const list = (await page.getByRole("navigation", { name: "Pages" }).boundingBox())!;
  const { y, height } = (await page.getByLabel("View Page 16").boundingBox())!;
  // The entry must lie wholly within the list. Two separate values show at which end it sticks
  // out.
  expect([y > list.y, y + height < list.y + list.height]).toEqual([true, true]);
});

test("arrow keys go to the next page, unless something is selected", async ({ editor }) => {
  const page = await editor.open();
  await openPages(page, 2);
  await page.keyboard.press("ArrowLeft");
  await expect.poll(() => currentPage(page)).toBe("View Page 1");
  await waitForPage(page);
  await press(page, ":label-button");
  await page.keyboard.type("Hi");
  // The label was added last, so it is the last object of the first page.
  const leftOfLabel = async () => {
    const { sortedPageIds, pages } = await finish(page);
    await page.evaluate(() => (editorHost.finished = undefined));
    return (pages[sortedPageIds[0]] as PageUploadData).fabricData.objects.at(-1)!.left!;
  };
  const before = await leftOfLabel();
  await press(page, ":pen-tool");
  await press(page, ":hand-tool");
  await page.keyboard.press("ArrowRight");
  await expect.poll(() => currentPage(page)).toBe("View Page 1");
  // The key moved the label by 50 instead of turning the page. With 0 digits the comparison allows
  // a difference of less than 0.5.
  expect(await leftOfLabel()).toBeCloseTo(before + 50, 0);
});

test("a post takes as many pages as it may, and photos become pages of their own", async ({ editor }) => {
  const page = await editor.open();
  // Set before `show` opens the editor again with the photos.
  await page.evaluate(() => (editorHost.featureFlags["max-pages-creative-tools"] = 3));
  const picture = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 300, height: 200 });
    return canvas.toDataURL("image/png");
  });
  // One photo that loads, one that doesn't exist, and the same data under the type `image/heic`:
  // `replace` changes only the first "png", which is the one in the type.
  const photos = [picture, "/none.png", picture.replace("png", "heic")];
  await show(page, { uploadedImages: photos.map((imgUrl) => ({ imgUrl })) });
  await page.getByRole("dialog", { name: "Error uploading the file" }).getByRole("button").click();
  // The missing photo gets no page, so two remain and one more fits under the limit of 3.
  await expect.poll(() => pageCount(page)).toBe(2);
  await addPage(page);
  // Not `addPage`, which would wait for a fourth page that never comes.
  await press(page, ":add-page");
  await page.getByText("You've reached the maximum 3 page limit.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  const { sortedPageIds, pages } = await finish(page);
  const photo = pages[sortedPageIds[0]] as PageUploadData;
  // A photo that fills its page is handed over as it came, byte for byte and in its own size.
  expect(photo).toMatchObject({ width: 300, height: 200, compositeImageDataUrl: picture });
  expect(photo.fabricData.objects).toMatchObject([{ type: "image", kivoraLockStatus: "locked" }]);
  // Other browsers can't show what iPhones take.
  const fromPhone = pages[sortedPageIds[1]] as PageUploadData;
  expect(fromPhone.compositeImageDataUrl).toMatch(/^data:image\/jpeg/);
});

test("whoever adds a page with the keyboard stays on it when what moves pages comes late", async ({
  pieces,
}) => {
  // A page of its own: a shared one may have loaded the module in an earlier test, and then there
  // would be no request to hold back.
  const page = await openEditor(pieces);
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => (release = resolve));
  // Everything up to `release` happens while the drawer works without this module.
  await page.route("**/sortable_pages*", async (route) => {
    await isReleased;
    await route.continue();
  });
  await press(page, ":view-multipage-nav");
  await page.getByTestId(":add-page").focus();
  await page.keyboard.press("Enter");
  const focused = () => page.locator(":focus").getAttribute("aria-label");
  await expect.poll(focused).toBe("View Page 2");
  release();
  // This region comes from the drag and drop library, so its presence shows that the late module
  // has taken effect. Only then does the second look at the focus mean anything.
  await page.locator("[id^=DndLiveRegion]").waitFor({ state: "attached" });
  expect(await focused()).toBe("View Page 2");
});
