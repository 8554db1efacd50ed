import type { Page } from "playwright-core";
import sharp from "sharp";
import type { SavedObject } from "../src/canvas";
import {
  addPhoto,
  expect,
  finish,
  hasSaid,
  look,
  press,
  show,
  test,
  waitForPage,
} from "./creative_tools_page";

const texts = (objects: SavedObject[]) => objects.map(({ text }) => text);

/** Pastes what another program, or another page in our name, has copied. */
async function paste(page: Page, content: Record<string, string>): Promise<void> {
  await page.evaluate((entries) => {
    const clipboardData = new DataTransfer();
    for (const [type, text] of Object.entries(entries)) clipboardData.setData(type, text);
    document.body.dispatchEvent(
      new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }),
    );
  }, content);
}

async function addLabel(page: Page, words: string): Promise<void> {
  await press(page, ":label-button");
  await page.keyboard.type(words);
  // The first press beside a label leaves it selected.
  await page.mouse.click(700, 550);
}

async function selectTopmost(page: Page): Promise<void> {
  await press(page, ":pen-tool");
  await press(page, ":hand-tool");
}

test("objects are copied, cut, pasted and duplicated with the keyboard", async ({ editor }) => {
  const page = await editor.open();
  await addLabel(page, "Leaf");
  await page.keyboard.press("ControlOrMeta+C");
  await page.keyboard.press("ControlOrMeta+V");
  await expect.poll(async () => texts(await look(page))).toEqual(["Leaf", "Leaf"]);
  const [label, copy] = await look(page);
  expect([copy.left! - label.left!, copy.top! - label.top!]).toEqual([
    expect.closeTo(20, 1),
    expect.closeTo(20, 1),
  ]);

  await selectTopmost(page);
  await page.keyboard.press("ControlOrMeta+X");
  expect(texts(await look(page))).toEqual(["Leaf"]);
  await page.keyboard.press("ControlOrMeta+V");
  await selectTopmost(page);
  await page.keyboard.press("ControlOrMeta+D");
  await expect.poll(async () => texts(await look(page))).toEqual(["Leaf", "Leaf", "Leaf"]);

  // Within a label the keys mean its words.
  await press(page, ":label-button");
  await page.keyboard.type("Stem");
  await page.keyboard.press("ControlOrMeta+A");
  await page.keyboard.press("ControlOrMeta+X");
  await page.keyboard.type("Root ");
  await page.keyboard.press("ControlOrMeta+V");
  expect(texts(await look(page)).at(-1)).toBe("Root Stem");
});

test("a picture goes to another post as a new file", async ({ editor }) => {
  const page = await editor.open();
  const blue = { create: { width: 300, height: 200, channels: 3, background: "#0044cc" } } as const;
  await addPhoto(page, await sharp(blue).jpeg().toBuffer());
  await page.getByTestId(":context-menu-collapsed").waitFor();
  await page.keyboard.press("ControlOrMeta+C");
  await show(page);
  await page.keyboard.press("ControlOrMeta+V");
  await page.getByTestId(":context-menu-collapsed").waitFor();
  const [picture] = await look(page);
  expect(picture).toMatchObject({ type: "image", src_S3id: expect.stringMatching(/\.png$/) });
});

test("a page is copied onto a blank one of a stored post, and goes up", async ({ editor }) => {
  const page = await editor.open();
  await page.evaluate(() => (editorHost.featureFlags["enable-copy-paste-item-page"] = true));
  const leaf = { type: "rect", left: 0, top: 0, width: 100, height: 50 };
  const objects = [[leaf], []].map((content, index) => ({
    item_page_id: `item_page.${index}`,
    canvas_json: { backgroundColor: "#ffffff", objects: content },
  }));
  const editedItem = { item_id: "item.stored", pages: { objects } };
  await show(page, { attachmentTargetType: "prompt", editedItem }, "teacher");
  await press(page, ":page-actions");
  await press(page, ":page-copy-button");
  await hasSaid(page, "to Paste Page");
  await page.getByLabel("View Page 2").click();
  await waitForPage(page);
  await page.keyboard.press("ControlOrMeta+V");
  await page.locator('[data-testid=":undo-button"]:not([aria-disabled])').waitFor();
  expect((await finish(page)).pages).toMatchObject({
    "item_page.0": { action: "keep" },
    "item_page.1": { action: "update", fabricData: { objects: [{ type: "rect" }] } },
  });
});

test("what others put on the clipboard can do no harm", async ({ editor }) => {
  const page = await editor.open();
  const object = (fabricObject: object) =>
    JSON.stringify({ type: "textbox", fabricObject: { type: "textbox", text: "Hi", ...fabricObject } });
  const type = "application/x.kivora.fabric-object";
  await paste(page, { [type]: "{broken" });
  await paste(page, { [type]: object({ type: "unheardOf" }) });
  await paste(page, { [type]: object({ audioSrc: "https://elsewhere.test/spy.mp3" }) });
  await paste(page, {
    [type]: object({ kivoraLink: { type: "external", destination: "javascript:alert(1)" } }),
  });
  await expect.poll(async () => texts(await look(page))).toEqual(["Hi"]);
  expect((await look(page))[0].kivoraLink).toBeNull();

  await paste(page, { "text/plain": "From a book" });
  await page.keyboard.type(", page 3");
  expect(texts(await look(page))).toEqual(["Hi", "From a book, page 3"]);
});

test("files come onto the page where they are dropped, and pictures from the browser extension with their address", async ({
  editor,
}) => {
  const page = await editor.open();
  const red = { create: { width: 300, height: 200, channels: 3, background: "#cc0000" } } as const;
  const picture = `data:image/png;base64,${(await sharp(red).png().toBuffer()).toString("base64")}`;
  await press(page, ":label-button");
  await page.keyboard.type("Here");
  await page.evaluate(async (address) => {
    const blob = await (await fetch(address)).blob();
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File([blob], "red.png", { type: "image/png" }));
    const canvas = document.querySelector('[data-testid=":drawing-canvas"]')!;
    const place = { clientX: 300, clientY: 500, bubbles: true, cancelable: true };
    canvas.dispatchEvent(new DragEvent("drop", { dataTransfer, ...place }));
  }, picture);
  const hasThings = (count: number) => expect.poll(async () => (await look(page)).length).toBe(count);
  await hasThings(2);
  for (const [index, siteURL] of ["https://beans.test/", "javascript:alert(1)"].entries()) {
    await page.evaluate(
      ([imageURL, siteURL]) => {
        const detail = { action: "add_image", imageURL, siteURL, bounds: {}, mimeType: "image/png" };
        document.dispatchEvent(new CustomEvent("canvasUpdate", { detail }));
      },
      [picture, siteURL],
    );
    await hasThings(3 + index);
  }
  const [label, dropped, linked, unlinked] = await look(page);
  expect(dropped.left!).toBeLessThan(label.left! - 100);
  expect(linked.kivoraLink?.destination).toBe("https://beans.test/");
  expect([unlinked.siteURL ?? null, unlinked.kivoraLink ?? null]).toEqual([null, null]);
});

test("the browser opens no file that is dropped where the tools stand beside a worksheet", async ({
  editor,
}) => {
  const page = await editor.open({ promptObj: { template_item_id: "item.1" } });
  const isAccepted = await page.evaluate(() => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File([], "red.png"));
    const event = new DragEvent("dragover", { dataTransfer, bubbles: true, cancelable: true });
    document.elementFromPoint(5, 100)!.dispatchEvent(event);
    return event.defaultPrevented;
  });
  expect(isAccepted).toBe(true);
});
