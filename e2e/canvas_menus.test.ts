/*
 * Works through the menus, dialogs and buttons that belong to a selected object, and checks what
 * each choice leaves in the saved page. A test puts an object on the canvas, often with addHeart,
 * which also selects it, and then clicks or presses keys as a user would. The result is read with
 * saved, which looks at the topmost visible object, and with calls, which counts what the editor
 * has reported. Since saved follows the stacking order, it also tells which of two objects lies on
 * top. Most results arrive a moment after the click, so they are polled.
 */
import type { FabricObject } from "fabric";
import type { Page } from "playwright-core";
import { PHONE } from "./kivora";
import { waitForCursor } from "./post_page";
import { expect, test } from "./shared_pages";
import type { EditorWorkbench } from "./workbench/canvas/editor";
import type { ObjectsWorkbench } from "./workbench/canvas/objects";

declare const window: Window & EditorWorkbench & ObjectsWorkbench;

const TABLET = { viewport: { width: 1024, height: 768 } };
const piece = "canvas/objects.tsx";

/** Adds a heart to the page, selected, with its middle at the point. */
const addHeart = (page: Page, x: number, y: number, properties: object = {}) =>
  page.evaluate(
    async ([left, top, more]) => {
      const { editor, SHAPES, shapeUtils } = window;
      const row = SHAPES.find(({ id }) => id === "heart")!;
      const { shape } = await shapeUtils.getShapeFromShapeDescriptor(row, editor.inputs.shapeStylePreset!);
      // Set before the shape is added, so the extra properties are part of the object from the
      // start.
      Object.assign(shape, more);
      editor.scene.adding.addShape(shape, { x: left, y: top });
    },
    [x, y, properties] as const,
  );

/** What is saved of the topmost object that can be seen. */
const saved = <Key extends string>(page: Page, ...keys: Key[]) =>
  page.evaluate((names) => {
    // Without the flush a change made just before could be missing from editor.page. The invisible
    // mark of the page's bounds is passed over, as it may be the last object.
    window.editor.scene.page.flushThrottledChanges();
    const object = window.editor.page.objects.findLast(({ kivoraImplicitBounds }) => !kivoraImplicitBounds)!;
    // The values come back as a list in the order of the keys, also for a single key, hence the
    // brackets in the expectations.
    return names.map((name) => (object as Record<string, unknown>)[name]);
  }, keys);

/**
 * Counts over the whole life of the opened page, so a later check in the same test has to add to
 * the earlier ones.
 */
const calls = (page: Page, name: string) =>
  page.evaluate((wanted) => window.editor.calls.filter(([called]) => called === wanted).length, name);

const openMenu = (page: Page) => page.getByTestId(":context-menu-collapsed").click();

test("the menu of an object locks it, styles it and puts it behind others", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await addHeart(page, 300, 300);
  await addHeart(page, 340, 300, { kivoraAltText: "second" });

  await openMenu(page);
  await page.getByTestId(":image-style-button").hover();
  await page.getByTestId(":shape-preset-2").click();
  const stroke = () =>
    page.evaluate(
      () =>
        (window.editor.scene.selection.getActiveObject() as never as { _objects: FabricObject[] })._objects[0]
          .stroke,
    );
  await expect.poll(stroke).toBe("rgba(251, 59, 215, 1)");

  await page.getByTestId(":image-order-button").hover();
  await page.getByTestId(":image-send-to-back").click();
  expect(await saved(page, "kivoraAltText")).not.toEqual(["second"]);
  // The menu is still open after the object was sent back, so the opposite choice can follow
  // without opening it again. It brings back the order in which the second heart is on top.
  await page.getByTestId(":image-bring-to-front").click();
  await expect.poll(() => saved(page, "kivoraAltText")).toEqual(["second"]);

  await page.getByTestId(":image-lock-button").hover();
  await page.getByTestId(":lock-all").click();
  await page.getByText("Locked", { exact: true }).waitFor();
  await expect.poll(() => saved(page, "kivoraLockStatus")).toEqual(["locked"]);
  await openMenu(page);
  const rows = page.getByRole("menuitem");
  const enabled = await rows.evaluateAll((all) =>
    all.filter((row) => !row.ariaDisabled).map((row) => row.textContent),
  );
  expect(enabled).toEqual(["Unlock"]);

  // A press beside the menu closes it.
  await page.mouse.click(800, 700);
  await expect.poll(() => rows.count()).toBe(0);
});

test("a text stays above the locked photo that fills its sheet: nobody would find it there", async ({
  shared,
}) => {
  const page = await shared.open(piece, TABLET);
  await page.evaluate(async () => {
    const { editor, fabric } = window;
    const source = new fabric.Rect({ width: 400, height: 300, strokeWidth: 0 }).toDataURL();
    // Locked from the start and the first picture of its page, so it fills the sheet and can't be
    // moved aside.
    await editor.scene.adding.loadAssetData("image", source, { lockStatus: "locked" });
  });
  await addHeart(page, 300, 300);
  await page.evaluate(() => window.editor.scene.adding.addAudioTextLabel(null, { x: 300, y: 300 }));
  // Lists the types from the bottom to the top: the photo is the image, the heart the group and
  // the text the textbox.
  const order = () =>
    page.evaluate(() => {
      const objects = window.editor.scene.canvas.getObjects();
      return objects.filter((object) => !object.kivoraImplicitBounds).map(({ type }) => type);
    });
  expect(await order()).toEqual(["image", "group", "textbox"]);
  // The first key brings the text down past the heart to the place right above the photo. The
  // second finds it there and must not take it any deeper.
  for (const keys of ["Control+Shift+ArrowDown", "Control+ArrowDown"]) {
    await page.keyboard.press(keys);
    await expect.poll(order).toEqual(["image", "textbox", "group"]);
  }
  // Where the photo can be taken away, it may lie above.
  await page.evaluate(() => {
    const photo = window.editor.scene.canvas.getObjects().find(({ type }) => type === "image")!;
    window.ObjectLocking.setLockStatusForObject(photo, "unlocked");
  });
  await page.keyboard.press("Control+ArrowDown");
  await expect.poll(order).toEqual(["textbox", "image", "group"]);
});

test("a drop zone takes another look too", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await page.evaluate(() =>
    window.editor.scene.adding.addShape(new window.KivoraQuestionDropZone(), { x: 300, y: 300 }),
  );
  await openMenu(page);
  await page.getByTestId(":image-style-button").hover();
  await page.getByTestId(":shape-preset-3").click();
  // The preset may hold more fields; only the two that tell the look apart are compared.
  await expect
    .poll(() => saved(page, "stylePreset"))
    .toMatchObject([{ fill: "rgba(57, 111, 191, 1)", strokeWidth: 0 }]);
});

test("an object has its menu and its buttons, whatever nonsense was saved with it", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  const place = { left: 0, top: 0, width: 300, height: 200 };
  const external = { type: "external", destination: "https://beans.test" };
  // Each record has wrong types in other fields: objects or a number where words belong, a string
  // in place of the link's details, an unknown colour, and an unknown tool beside a known one. All
  // of them are opened one after another in the same page.
  for (const nonsense of [
    { type: "rect", kivoraLink: { ...external, externalLinkDetails: { title: {}, url: 7 } } },
    { type: "rect", kivoraLink: { ...external, externalLinkDetails: "beans" }, audioSrc: {} },
    { type: "textbox", text: "Bean", kivoraAltText: {} },
    { type: "kivoraShortcut", shortcutColor: "beans", toolTypes: ["beans", "camera"] },
  ]) {
    await page.evaluate(
      async (record) => {
        const { editor } = window;
        await editor.open({ objects: [record as never] });
        editor.scene.canvas.setActiveObject(editor.scene.canvas.getObjects()[0]);
      },
      { ...place, ...nonsense },
    );
    await openMenu(page);
    // Both links have a usable destination, so their button must appear in spite of the broken
    // details. Records without a link must not get one.
    await expect
      .poll(() => page.getByTestId(":link-action-button").count())
      .toBe("kivoraLink" in nonsense ? 1 : 0);
  }
});

test("one step forward passes one object that can be seen", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await addHeart(page, 300, 300, { kivoraAltText: "first" });
  // The page is measured anew, and its invisible mark stands between the two.
  await page.evaluate(() => window.editor.scene.view.recreateImplicitBounds());
  await addHeart(page, 340, 300, { kivoraAltText: "second" });
  // The script of its menu brings the keys, too.
  await page.getByTestId(":context-menu-collapsed").waitFor();
  // From the bottom there are the first heart, the invisible mark and the second heart. A step of
  // one place would only swap the second heart with the mark and change nothing for the eye, so
  // the step has to pass both.
  await page.keyboard.press("Control+ArrowDown");
  await expect.poll(() => saved(page, "kivoraAltText")).toEqual(["first"]);
  await page.keyboard.press("Control+ArrowUp");
  await expect.poll(() => saved(page, "kivoraAltText")).toEqual(["second"]);
});

test("on a phone a menu takes the place of the one that opened it", async ({ shared }) => {
  const page = await shared.open(piece, PHONE);
  await addHeart(page, 195, 300);
  await page.getByTestId(":context-menu-collapsed").tap();
  // Matches one menu only: a locator refuses to evaluate when it finds two. The right edge is
  // polled until the menu lies within a width of 390.
  const rightEdge = () => page.getByRole("menu").evaluate((menu) => menu.getBoundingClientRect().right);
  await expect.poll(rightEdge).toBeLessThanOrEqual(390);
  await page.getByTestId(":image-order-button").tap();
  await page.getByTestId(":image-send-to-back").waitFor();
  // The submenu takes over the place, so the row that opened it is gone, while on the tablet both
  // stay open side by side.
  await expect.poll(() => page.getByTestId(":image-order-button").count()).toBe(0);
});

test("another page begins with closed menus", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await addHeart(page, 300, 300);
  await openMenu(page);
  await page.evaluate(() => window.editor.change((state) => state.insertBlankPage()));
  await addHeart(page, 300, 300);
  // Waits until the new heart has its button. Before that, a count of zero menus could just mean
  // that nothing is shown yet.
  await page.getByTestId(":context-menu-collapsed").waitFor();
  await expect.poll(() => page.getByRole("menu").count()).toBe(0);
});

test("a label is styled while it is written", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  // A new label is in editing mode at once, and the test leaves it there while the font is chosen.
  await page.evaluate(() => window.editor.scene.adding.addLabel({ x: 300, y: 200 }));
  await openMenu(page);
  await page.getByTestId(":image-style-button").click();
  await page.getByTestId(":label-comic-font").click();
  // The clicks in the menu took place outside the text. Letters typed before the cursor is back
  // could get lost.
  await waitForCursor(page);
  await page.keyboard.type("Bean");
  const label = () =>
    page.evaluate(() => {
      const { text, fontFamily, isEditing } = window.editor.scene.selection.getActiveLabel()!;
      // Zero-width spaces in the label's text are no words of the user, so they are taken out
      // before comparing.
      return [text.replaceAll("\u200b", ""), fontFamily, isEditing];
    });
  await expect.poll(label).toEqual(["Bean", "Bangers", true]);
});

test("an address that is refused links nothing and says why", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await addHeart(page, 300, 300);
  // Its script brings the keys, too.
  await page.getByTestId(":context-menu-collapsed").waitFor();
  await page.keyboard.press("Control+k");
  const field = page.getByTestId(":external-link-textinput");
  // The address names the failure it is to cause. After a refusal the field stays open, which is
  // why the next round can fill it again without pressing the keys anew.
  for (const [status, message] of [
    ["bad_words_url", "Link is not appropriate for the class."],
    ["network_error", "Something went wrong. Please try again."],
  ]) {
    await field.fill(`beans.test/${status}`);
    await field.press("Enter");
    await page.getByText(message).waitFor();
    await expect.poll(() => saved(page, "kivoraLink")).toEqual([null]);
  }
  await field.fill("beans.test");
  await page.getByTestId(":external-link-done-button").click();
  // The dialog closes once the link is accepted, so from here on the saved page can be read
  // without polling.
  await field.waitFor({ state: "detached" });
  // The typed address had no scheme; it is saved with http in front, both as the destination and
  // in the details.
  const details = { title: "Bean plants", url: "http://beans.test" };
  const link = { type: "external", destination: "http://beans.test", externalLinkDetails: details };
  expect([await saved(page, "kivoraLink"), await calls(page, "flashLinkDetails")]).toEqual([[link], 1]);

  // Without its address the object can lead to a page.
  await page.keyboard.press("Control+k");
  await page.getByTestId(":external-link-cancel-button").click();
  await page.getByTestId(":page-picker-button").click();
  await page.getByTestId(":link-to-next-page-btn").click();
  // The destination is relative: it says next page and names no particular one.
  await expect
    .poll(() => saved(page, "kivoraLink"))
    .toMatchObject([{ type: "relative_page", destination: "next_page" }]);
});

test("a finger sees where a link leads before it follows it", async ({ shared }) => {
  const page = await shared.open(piece, PHONE);
  const link = (destination: string) => ({
    kivoraLink: { type: "external", destination, externalLinkDetails: { title: "Beans" } } as const,
  });
  await addHeart(page, 200, 200, link("https://beans.test"));
  const button = page.getByTestId(":link-action-button");
  // The first tap shows the title of the link and must not follow it yet; the second one does.
  // With a mouse hovering could show the same, but a finger has no hover.
  await button.tap();
  await page.getByText("Beans").waitFor();
  expect(await calls(page, "followExternalLink")).toBe(0);
  await button.tap();
  await expect.poll(() => calls(page, "followExternalLink")).toBe(1);

  // Pages come from others.
  await page.evaluate(() => window.editor.scene.editing.deleteActiveObject());
  await addHeart(page, 200, 200, link("javascript:alert(1)"));
  await button.tap();
  await button.tap();
  // The 1 is still that of the first link. Two taps on a javascript address may not add to it.
  await expect.poll(() => calls(page, "followExternalLink")).toBe(1);
});

test("an object gets a voice, plays it and loses it", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  // Gives the heart the id of an earlier recording, to see that it doesn't outlive that recording.
  await addHeart(page, 300, 300, { audioSrc_S3id: "old" });
  await openMenu(page);
  await page.getByTestId(":edit-object-voice-caption").click();
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByTestId(":audio-action-button").click();
  await expect.poll(() => page.getByTestId("player").textContent()).toBe("blob:voice?stored");
  // The new address is saved and the old id is emptied, or the object would name two different
  // recordings.
  await expect.poll(() => saved(page, "audioSrc", "audioSrc_S3id")).toEqual(["blob:voice?stored", null]);

  // A recording of the screen wants silence.
  const record = (isOff: boolean) =>
    page.evaluate((off) => {
      window.editor.set({ screenRecordingState: { isActive: () => !off, isOff: () => off } });
    }, isOff);
  await record(false);
  // The player was running since the first press and has to close by itself when the recording
  // starts.
  await page.getByTestId("player").waitFor({ state: "detached" });
  await page.getByTestId(":audio-action-button").click();
  // While the screen is recorded the button opens no player and reports the refusal once.
  expect([await page.getByTestId("player").count(), await calls(page, "showAudioDisabledPill")]).toEqual([
    0, 1,
  ]);

  await record(true);
  await openMenu(page);
  await page.getByTestId(":edit-object-voice-caption").click();
  await page.getByRole("button", { name: "Delete recording" }).click();
  await expect.poll(() => saved(page, "audioSrc")).toEqual([null]);
});

test("a recording made in a response frame goes to the label that takes its place", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await page.evaluate(() => {
    const { editor, KivoraShortcut } = window;
    const frame = new KivoraShortcut({ toolTypes: ["voice"] });
    editor.scene.adding.addShape(frame, { x: 500, y: 300 });
    editor.set({
      // Stands in for the upload and changes the page in its midst: the label comes, the frame
      // goes, and only then is the address returned. Whoever waits for the address can no longer
      // give it to the frame.
      async uploadAudio() {
        editor.scene.adding.addAudioTextLabel();
        editor.scene.editing.removeShortcut(frame);
        return "blob:stored";
      },
    });
    editor.scene.selection.openObjectAudioEditor(true);
  });
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByTestId(":audio-action-button").waitFor();
  // The address has to be on the textbox, which is now the topmost object, although the dialog was
  // opened for the frame.
  await expect.poll(() => saved(page, "type", "audioSrc")).toEqual(["textbox", "blob:stored"]);
});

test("captions that are uploaded after the dialog was closed are kept", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  let finish = () => {};
  // The function given to a promise runs at once, so finish already is its resolver when the first
  // request arrives.
  const finished = new Promise<void>((resolve) => (finish = resolve));
  // Uploading takes two requests: this one tells where the file goes and under which address and
  // id it will be found, the next one sends it there.
  await page.route("**/api/item/request_asset_upload?*", (route) =>
    route.fulfill({
      json: {
        status: "OK",
        response: {
          asset_s3_id: "captions.1",
          signed_asset_url: "http://localhost/beans.vtt",
          upload_request: { url: "/upload/1", method: "PUT", headers: {} },
        },
      },
    }),
  );
  await page.route("**/upload/1", async (route) => {
    // Holds the upload back until the test calls finish, which gives it time to choose a language
    // and close the dialog.
    await finished;
    await route.fulfill({ status: 200 });
  });
  await page.evaluate(async () => {
    const { editor, fabric } = window;
    const poster = new fabric.Rect({ width: 300, height: 200, fill: "#446688" }).toDataURL();
    const options = { scale: 0.4, coords: { x: 300, y: 300 }, setAsActiveObject: true };
    await editor.scene.adding.loadAssetData("kivoraVideo", poster, options);
  });
  await openMenu(page);
  await page.getByTestId(":show-accessibility-settings").click();
  await page.getByTestId(":add-caption-file-btn").click();
  await page.setInputFiles("input[type=file]", {
    name: "beans.vtt",
    mimeType: "text/vtt",
    buffer: Buffer.from("WEBVTT"),
  });
  const uploading = page.getByText("Uploading…");
  await uploading.waitFor();
  // The language is chosen while the file is on its way, and has to reach the caption that is
  // saved after the upload.
  await page.getByRole("combobox", { name: "Language" }).click();
  await page.getByRole("option", { name: "Spanish" }).click();
  // Only one file is on its way, whatever its language.
  await expect.poll(() => uploading.isVisible()).toBe(true);
  await page.getByTestId(":alt-text-input-field").fill("A bean grows");
  await page.getByTestId(":exit-button").click();
  await page.getByTestId(":alt-text-input-field").waitFor({ state: "detached" });
  // Closing the dialog saves the description at once, but no caption yet, as its file isn't
  // stored.
  await expect.poll(() => saved(page, "captions", "kivoraAltText")).toEqual([[], "A bean grows"]);
  finish();
  await expect
    .poll(() => saved(page, "captions"))
    .toEqual([
      [{ languageCode: "es", captionSrc: "http://localhost/beans.vtt", captionSrc_S3id: "captions.1" }],
    ]);
});

test("a frame with several tools asks for one, and says what its teacher wants", async ({ shared }) => {
  const page = await shared.open(piece, TABLET);
  await page.evaluate(() => {
    const { editor, KivoraShortcut } = window;
    editor.scene.adding.addShape(new KivoraShortcut({ toolTypes: ["camera"] }), { x: 500, y: 300 });
  });
  await openMenu(page);
  await page.getByTestId(":set-tooltypes").hover();
  // One tool has to stay.
  await page.getByTestId(":set_photo").click();
  await page.getByTestId(":set_text").click();
  await expect.poll(() => saved(page, "toolTypes")).toEqual([["camera", "text"]]);

  await page.getByTestId(":add-instructions").click();
  const words = page.getByPlaceholder("Add instructions here...");
  await words.waitFor();
  // With nothing written Escape closes the field without a question, unlike the press beside it
  // further down.
  await page.keyboard.press("Escape");
  await words.waitFor({ state: "detached" });
  await openMenu(page);
  await page.getByTestId(":add-instructions").click();
  await words.fill("Draw your bean");
  // A press outside could throw away what was written, so it raises a question. Cancel returns to
  // the words, and the check mark saves them.
  await page.mouse.click(5, 5);
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByTestId(":green-check").click();
  await expect.poll(() => saved(page, "customInstructions")).toEqual(["Draw your bean"]);

  // With two tools the press on the frame doesn't start one but offers the choice. The tool starts
  // once, after the choice is made.
  await page.mouse.click(500, 300);
  await page.getByTestId(":text-student-choice").click();
  await expect.poll(() => calls(page, "onStartTool")).toBe(1);
});
