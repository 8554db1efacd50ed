/*
 * Goes through the editor's tools as a user would, with camera, files, voice, links, labels,
 * colours and touch, and compares the objects that end up on the page. `look` reads the page while
 * it is open, `finish` hands the post in, and `summary` shortens either result to pairs of type
 * and content. Anything slow or outside the browser is replaced or held back within the page, so
 * that a test decides when a photo, a link or the phone app answers. Waiters for choosers and
 * popups are set up before the press that opens them, and layout is polled because it settles
 * late.
 */
import { readFile } from "node:fs/promises";
import type { Page } from "playwright-core";
import sharp from "sharp";
import type { SavedObject } from "../src/canvas";
import type { PageUploadData } from "../src/creative_tools/host";
import { LAPTOP } from "./chromium";
import {
  expect,
  finish,
  hasSaid,
  look,
  objectsOn,
  openEditor,
  press,
  show,
  storePost,
  stroke,
  test,
  waitForPage,
} from "./creative_tools_page";
import { clickTwiceAt, middleOf, tapFast } from "./fast_presses";
import { waitForCursor } from "./post_page";
import { finishRecording, recordASecond, silence } from "./recording";

type File = { name: string; mimeType: string; buffer: Buffer };

async function choose(page: Page, ...files: File[]): Promise<void> {
  // The waiter has to exist before the menu is pressed, as the event could otherwise pass before
  // anybody listens. It is awaited only after the press that causes it.
  const chooser = page.waitForEvent("filechooser");
  await press(page, ":add-photo-menu");
  await press(page, ":add-file");
  await (await chooser).setFiles(files);
  await waitForPage(page);
}

/** A second from the browser's test camera, with its beep. */
async function film(page: Page): Promise<File> {
  const content = await page.evaluate(async () => {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: true });
    const recorder = new MediaRecorder(stream, { mimeType: "video/webm;codecs=vp8" });
    const parts: Blob[] = [];
    recorder.addEventListener("dataavailable", ({ data }) => parts.push(data));
    // On a busy machine the camera may show nothing for a while, and the film would be empty.
    const preview = Object.assign(document.createElement("video"), { srcObject: stream, muted: true });
    await preview.play();
    recorder.start();
    const start = preview.currentTime;
    // Counts the time of the preview and not of the clock, so a camera that stalls makes this wait
    // longer and the film still covers a second of pictures.
    while (preview.currentTime < start + 1) await new Promise((resolve) => setTimeout(resolve, 100));
    // The listener is added before `stop()`. The recorder sends its last data before the "stop"
    // event, so `parts` is complete once this resolves.
    const end = new Promise((resolve) => recorder.addEventListener("stop", resolve));
    recorder.stop();
    await end;
    for (const track of stream.getTracks()) track.stop();
    // What `evaluate` returns is serialized, so the bytes travel as plain numbers and become a
    // Buffer again outside the page.
    return [...new Uint8Array(await new Blob(parts).arrayBuffer())];
  });
  return { name: "film.webm", mimeType: "video/webm", buffer: Buffer.from(content) };
}

const photo = async (color: string, width = 600, height = 400): Promise<File> => ({
  name: "photo.png",
  mimeType: "image/png",
  buffer: await sharp({ create: { width, height, channels: 3, background: color } })
    .png()
    .toBuffer(),
});

/**
 * The second value is the first of origin, text and shape that isn't null or undefined: a chosen
 * video file gives "file_upload", a label its words, a shape its name. The last `?? undefined`
 * turns null into undefined, so a photo without any of them compares as `["image", undefined]`.
 */
const summary = (objects: SavedObject[]) =>
  objects.map(({ type, origin, text, kivoraShapeId }) => [
    type,
    origin ?? text ?? kivoraShapeId ?? undefined,
  ]);

test("what the camera, files, a voice, a link and the pickers bring is there again when the post is opened", async ({
  editor,
  servedPieces,
}) => {
  const page = await editor.open();
  // Matches a bare file name with one ending, such as "a-1.png". A data or blob URL fails, because
  // it holds colons or slashes.
  const stored = /^[\w-]+\.\w+$/;

  await press(page, ":add-photo-menu");
  await press(page, ":add-photo");
  await page.waitForFunction(() => document.querySelector("video")?.videoWidth);
  await page.getByTestId(":take-photo-button").first().click();
  await waitForPage(page);

  await press(page, ":add-photo-menu");
  await press(page, ":add-video");
  await page.getByTestId(":take-video-button").first().click();
  await press(page, ":complete-countdown-button");
  await recordASecond(page);
  await press(page, ":done-recording");
  await waitForPage(page);

  await press(page, ":more-options-menu");
  await press(page, ":add-voice");
  await press(page, ":add-voice-caption");
  await recordASecond(page);
  await finishRecording(page);

  await press(page, ":more-options-menu");
  await press(page, ":show-link-adder");
  await page.getByTestId(":external-link-textinput").fill("beans.test");
  await page.keyboard.press("Enter");
  await hasSaid(page, "How a bean grows");

  await press(page, ":more-options-menu");
  await press(page, ":show-shape-picker");
  await press(page, ":shape-heart");
  await press(page, ":shape-acute triangle");
  await page.mouse.click(500, 150);
  await press(page, ":more-options-menu");
  await press(page, ":show-background-picker");
  await press(page, ":object-background-button-pattern-Dots");
  await page.mouse.click(500, 150);

  const post = await finish(page);
  const objects = objectsOn(post);
  expect(summary(objects)).toEqual([
    ["image", undefined],
    ["kivoraVideo", "video_recording"],
    ["textbox", "Listen"],
    ["image", undefined],
    ["group", "heart"],
    ["group", "acute triangle"],
  ]);
  const [taken, video, voice, link] = objects;
  for (const id of [taken.src_S3id, video.src_S3id, video.videoSrc_S3id, voice.audioSrc_S3id, link.src_S3id])
    expect(id).toMatch(stored);
  // The address was typed as "beans.test", and the protocol was added on the way.
  expect(link.kivoraLink).toMatchObject({ destination: "http://beans.test" });
  const { compositeImageMap } = post.pages[post.sortedPageIds[0]] as PageUploadData;
  expect(compositeImageMap.flatMap(({ actions }) => actions.map(({ action }) => action))).toEqual([
    "video",
    "audio",
    "link",
  ]);

  const item = await storePost(servedPieces, post);
  await show(page, { editedItem: { ...item, comments: [] } });
  // A change makes the page go up again, with what was loaded.
  await press(page, ":label-button");
  await page.keyboard.type("Again");
  const again = objectsOn(await finish(page));
  // The old objects must come back in the same order with the same content, and the new label goes
  // on top of them.
  expect(summary(again)).toEqual([...summary(objects), ["textbox", "Again"]]);
});

test("a link that comes late leaves open what somebody writes, and one that was called off never comes", async ({
  editor,
}) => {
  const page = await editor.open();
  const address = page.getByTestId(":external-link-textinput");
  // Each entry lets one held request go on. Until a test calls it, the page keeps waiting for the
  // details of its link.
  const answers: (() => void)[] = [];
  await page.route("**/api/util/link_details?**", (route) => void answers.push(() => void route.continue()));
  const askFor = async (site: string) => {
    await press(page, ":more-options-menu");
    await press(page, ":show-link-adder");
    await address.fill(site);
    await page.keyboard.press("Enter");
    // Waits until the request is really held. This counts on an empty list at the start, which is
    // why every answer is taken out with `pop()` before the next call.
    await expect.poll(() => answers.length).toBe(1);
  };
  await askFor("called-off.test");
  await press(page, ":external-link-cancel-button");
  // The answer is released only after Cancel, so it arrives for a link that nobody wants any more.
  // The list of links at the end shows that it left nothing.
  answers.pop()!();
  await page.mouse.click(500, 150);
  await address.waitFor({ state: "detached" });

  await askFor("beans.test");
  await page.mouse.click(500, 150);
  await press(page, ":add-caption");
  await page.getByTestId(":add-text-caption").fill("My beans");
  answers.pop()!();
  await hasSaid(page, "How a bean grows");
  await page.getByTestId(":add-text-caption").waitFor();
  await page.mouse.click(500, 150);

  await askFor("moon.test");
  await page.mouse.click(500, 150);
  await press(page, ":more-options-menu");
  await press(page, ":show-link-adder");
  await address.fill("next.test");
  answers.pop()!();
  await hasSaid(page, "Moon.test");
  // The answer for the earlier link arrives while the field already holds another address, and
  // must neither empty nor close it.
  await expect.poll(() => address.inputValue()).toBe("next.test");
  await page.mouse.click(500, 150);
  const post = await finish(page);
  const links = objectsOn(post).map(({ kivoraLink }) => kivoraLink?.destination);
  expect(links).toEqual(["http://beans.test", "http://moon.test"]);
  expect(post.pages[post.sortedPageIds[0]]).toMatchObject({ captionData: { text: "My beans" } });
});

test("files that come together lie side by side, and what can't be placed is told once", async ({
  editor,
}) => {
  const page = await editor.open();
  await page.evaluate(() => {
    // Low limits let small files count as too large or too long. They are set before `show` opens
    // the editor again.
    editorHost.featureFlags["max-video-size-creative-tools"] = 50_000;
    editorHost.featureFlags["max-uploadable-video-duration"] = 3;
  });
  await show(page);
  const video = await film(page);
  const longVideo = await readFile(new URL("../service/journal/demo/files/kite.webm", import.meta.url));
  const long = { name: "long.wav", mimeType: "audio/wav", buffer: silence(10) };
  // Of these ten files, one picture, one video and one sound find a place. The two long sounds
  // share a single message, and the second video meets the limit of one per page.
  await choose(
    page,
    await photo("#ff8000"),
    { name: "broken.png", mimeType: "image/png", buffer: Buffer.from("no picture") },
    { name: "page.svg", mimeType: "image/svg+xml", buffer: Buffer.from("<svg/>") },
    { name: "broken.mp3", mimeType: "audio/mpeg", buffer: Buffer.from("no sound") },
    { ...video, name: "long.webm", buffer: longVideo },
    video,
    { ...video, name: "second.webm" },
    long,
    { ...long, name: "longer.wav" },
    { name: "song.wav", mimeType: "audio/wav", buffer: silence(1) },
  );
  const titles = [
    "This picture can't be opened",
    "Unsupported File Type",
    "Error Loading Audio File",
    "File Size Too Large and Video Too Long",
    "File Size Too Large",
  ];
  // The order matters: a name given as a string also matches part of a title, so "File Size Too
  // Large" would fit the longer title too if that dialog were still to be closed.
  for (const title of titles) {
    await page.getByRole("dialog", { name: title }).getByRole("button", { name: "OK" }).click();
  }
  await hasSaid(page, "You can only have 1 video per page");
  const objects = await look(page);
  expect(summary(objects)).toEqual([
    ["image", undefined],
    ["kivoraVideo", "file_upload"],
    ["textbox", "Listen"],
  ]);
  expect(objects[2].audioSrc_S3id).toMatch(/\.wav$/);
  // Neighbours are 15 units apart. With 0 digits, `toBeCloseTo` accepts a difference of less than
  // 0.5.
  expect(objects[1].left! - objects[0].left!).toBeCloseTo(15, 0);

  // All of them are one step.
  await page.keyboard.press("Control+z");
  expect(await look(page)).toEqual([]);
});

/** A slow tablet takes seconds to make it smaller: here, until the answered function is called. */
async function chooseLargePhoto(page: Page): Promise<() => Promise<void>> {
  // A handle keeps `goOn` alive inside the page, since a function can't be returned to the test as
  // a value.
  const tablet = await page.evaluateHandle(() => {
    let goOn = () => {};
    const isDone = new Promise<void>((resolve) => (goOn = resolve));
    const { toBlob } = HTMLCanvasElement.prototype;
    HTMLCanvasElement.prototype.toBlob = function (...answer) {
      // The original is put back at the first call, so only this one photo is held and later calls
      // run as usual. The held call keeps its canvas and arguments and is made once `goOn` runs.
      HTMLCanvasElement.prototype.toBlob = toBlob;
      void isDone.then(() => toBlob.apply(this, answer));
    };
    return { goOn };
  });
  await choose(page, await photo("#ff8000", 3000, 2000));
  // Calling this releases the photo and returns when the "Processing..." note is gone, so the
  // caller can count on the photo having been dealt with.
  return async () => {
    await tablet.evaluate(({ goOn }) => goOn());
    await page.getByText("Processing...").waitFor({ state: "detached" });
  };
}

test("a child writes and speaks on while large photos come, and Undo takes back the photo alone", async ({
  editor,
}) => {
  const page = await editor.open();
  let letPhotoCome = await chooseLargePhoto(page);
  await page.keyboard.press("t");
  // Without a text to go to, such letters open the camera and start a recording.
  await page.keyboard.type("My cat ");
  await letPhotoCome();
  await page.keyboard.type("purrs very loudly");
  // The photo lies below the text although it came later, and the words typed before and after its
  // arrival are one label.
  const written = [
    ["image", undefined],
    ["textbox", "My cat purrs very loudly"],
  ];
  expect(summary(await look(page))).toEqual(written);

  letPhotoCome = await chooseLargePhoto(page);
  await page.keyboard.press("t");
  await page.keyboard.type("at night");
  await page.keyboard.press("Escape");
  await letPhotoCome();
  await page.keyboard.press("Control+z");
  // The text was ended before the photo came, so the photo is the latest step. One undo removes it
  // and leaves "at night".
  expect(summary(await look(page))).toEqual([...written, ["textbox", "at night"]]);

  letPhotoCome = await chooseLargePhoto(page);
  await press(page, ":more-options-menu");
  await press(page, ":add-voice");
  await press(page, ":add-voice-caption");
  await recordASecond(page);
  // The photo arrives in the middle of the voice recording, which must still be there to be ended
  // in the next step.
  await letPhotoCome();
  await finishRecording(page);
  expect((await look(page)).find(({ text }) => text === "Listen")?.audioSrc).toBeTruthy();
});

test("Undo takes back one thing after the other where a photo came between two words", async ({ editor }) => {
  const page = await editor.open();
  let letPhotoCome = await chooseLargePhoto(page);
  await page.keyboard.press("t");
  await page.keyboard.type("My cat");
  await letPhotoCome();
  await page.keyboard.type(" purrs");
  await page.keyboard.press("Escape");
  // The states of the page from oldest to newest. The photo's arrival splits the typing, so "
  // purrs" is a step of its own.
  const steps = [
    [["textbox", "My cat"]],
    [
      ["image", undefined],
      ["textbox", "My cat"],
    ],
    [
      ["image", undefined],
      ["textbox", "My cat purrs"],
    ],
  ];
  // Walks back from the newest state: three states need two undos, and none is pressed at the
  // oldest. The loop after it walks forward again with two redos.
  for (const step of steps.toReversed()) {
    expect(summary(await look(page))).toEqual(step);
    if (step !== steps[0]) await page.keyboard.press("Control+z");
  }
  for (const step of steps.slice(1)) {
    await page.keyboard.press("Control+Shift+z");
    expect(summary(await look(page))).toEqual(step);
  }

  // At once, before there is another word.
  letPhotoCome = await chooseLargePhoto(page);
  await page.keyboard.press("t");
  await page.keyboard.type("all day");
  await letPhotoCome();
  await press(page, ":undo-button");
  // No letter was typed after the photo arrived, so undo has to take the photo and spare the text
  // that is still being written.
  expect(summary(await look(page))).toEqual([...steps[2], ["textbox", "all day"]]);
});

test("Undo takes the colour back that a child has tried while they wrote, and not their words", async ({
  editor,
}) => {
  const page = await editor.open();
  await page.keyboard.press("t");
  await page.keyboard.type("My cat purrs");
  const color = page.getByRole("slider", { name: "Color Selector" });
  const before = await color.getAttribute("aria-valuetext");
  const { x, y } = (await color.boundingBox())!;
  // Drags 220 pixels upwards, from just inside the slider to above its top edge, while the label
  // is still open for writing.
  await stroke(page, [x + 20, y + 20], [x + 20, y - 200]);
  await expect.poll(() => color.getAttribute("aria-valuetext")).not.toBe(before);
  const [{ fill }] = await look(page);
  await page.keyboard.press("Control+z");
  const [label] = await look(page);
  expect(label.text).toBe("My cat purrs");
  // `fill` is the colour that was tried. The label must have lost it, while its words stay as
  // typed.
  expect(label.fill).not.toBe(fill);
});

test("a caption takes back a sound that can't be played, and fits a tablet that was turned", async ({
  editor,
}) => {
  const page = await editor.open();
  await press(page, ":add-caption");
  const chooser = page.waitForEvent("filechooser");
  await press(page, ":upload-audio");
  // The bytes are all the same and hold no sound; only the name and the type say that it is an
  // MP3.
  await (await chooser).setFiles({ name: "a.mp3", mimeType: "audio/mpeg", buffer: Buffer.alloc(3000, 7) });
  await page
    .getByRole("dialog", { name: "Error Loading Audio File" })
    .getByRole("button", { name: "OK" })
    .click();
  await page.getByTestId(":upload-audio").waitFor();
  await page.setViewportSize({ width: 768, height: 1024 });
  // The field's right edge: one that starts at 400 and is 300 wide ends at 700 and fits into 768.
  const right = async () => {
    const { x, width } = (await page.getByTestId(":add-text-caption").boundingBox())!;
    return x + width;
  };
  await expect.poll(right).toBeLessThan(768);
});

test("a voice that the page doesn't have yet is deleted only after a question: Undo can't bring it back", async ({
  editor,
}) => {
  const page = await editor.open();
  await press(page, ":add-caption");
  await press(page, ":add-voice-caption");
  await recordASecond(page);
  await finishRecording(page);
  const question = page.getByRole("dialog", { name: "Delete this recording?" });
  // Cancel comes first and has to keep the voice, because the second round needs its delete button
  // again. Only then does Delete bring back the button for adding one.
  for (const answer of ["Cancel", "Delete"]) {
    await press(page, ":delete-audio-caption");
    await question.getByRole("button", { name: answer }).click();
    await question.waitFor({ state: "detached" });
  }
  await page.getByTestId(":add-voice-caption").waitFor();
});

test("photos come from Google Drive, and closing its window changes nothing", async ({ editor }) => {
  const page = await editor.open();
  const openDrive = async () => {
    await press(page, ":add-photo-menu");
    await press(page, ":add-gdrive");
  };
  const accounts = page.waitForEvent("popup");
  await openDrive();
  const question = await accounts;
  // Google's window may be forgotten: the post doesn't wait for it.
  expect(await look(page)).toEqual([]);
  await question.getByRole("button", { name: /Mateo/ }).click();
  // A frame locator looks up its frame anew for each action, so it also serves the second window,
  // after the first was cancelled.
  const drive = page.frameLocator("iframe[title='Google Drive']");
  await drive.getByRole("button", { name: "Cancel" }).click();
  await openDrive();
  await drive.getByLabel("Snails.jpg").check();
  await drive.getByRole("button", { name: "Select" }).click();
  // The photo fills the page. The button of its menu stands above the pens, which would hide it.
  const spaceBetween = async () => {
    const menu = (await page.getByTestId(":context-menu-collapsed").boundingBox())!;
    return (await page.getByTestId(":pen-select").boundingBox())!.y - menu.y - menu.height;
  };
  await expect.poll(spaceBetween).toBeGreaterThanOrEqual(0);
  expect(await look(page)).toMatchObject([{ type: "image", src_S3id: expect.stringMatching(/\.jpg$/) }]);
});

test("on a phone the field for a link shows its whole hint, also beside the pages", async ({ editor }) => {
  const page = await editor.open();
  await page.setViewportSize({ width: 360, height: 640 });
  await press(page, ":view-multipage-nav");
  await press(page, ":more-options-menu");
  await press(page, ":show-link-adder");
  const isCut = () =>
    page.getByTestId(":external-link-textinput").evaluate((field: HTMLInputElement) => {
      // The hint is put in as the value, so that `scrollWidth` measures the room it needs. A field
      // that is too narrow has more to scroll than it shows.
      field.value = field.placeholder;
      return field.scrollWidth > field.clientWidth;
    });
  await expect.poll(isCut).toBe(false);
});

test("a label that is still empty gets a link, or a voice", async ({ editor }) => {
  const page = await editor.open();
  // Nothing is typed between the two presses, so the label has no text when its menu opens.
  const addEmptyLabel = async () => {
    await press(page, ":label-button");
    await press(page, ":context-menu-collapsed");
    await waitForCursor(page);
  };
  await addEmptyLabel();
  await press(page, ":image-link-object");
  await page.getByTestId(":external-link-textinput").fill("beans.test");
  await page.keyboard.press("Enter");
  await hasSaid(page, "How a bean grows");
  await addEmptyLabel();
  await press(page, ":edit-object-voice-caption");
  await press(page, ":add-voice-caption");
  await recordASecond(page);
  await finishRecording(page);
  await page.keyboard.press("Escape");
  // The array must match in length too: the link and the voice belong to the two labels and bring
  // no objects of their own.
  expect(await look(page)).toMatchObject([
    { type: "textbox", kivoraLink: { destination: "http://beans.test" } },
    { type: "textbox", audioSrc: expect.stringMatching(/./) },
  ]);
});

test("the slider shows the colour of the tool in hand, and of what is selected", async ({ editor }) => {
  // The label's own `fill` is red and its `shortcutColor` is blue. With the hand the slider has to
  // say "red", so it must follow the fill.
  const label = {
    type: "textbox",
    text: "Roots",
    selectable: true,
    fontSize: 60,
    left: 0,
    top: 0,
    width: 300,
    originX: "center",
    originY: "center",
    fill: "rgb(213, 1, 1)",
    // It fills a frame that was blue.
    createdFromShortcutToolTypes: ["text"],
    shortcutColor: "rgb(5, 63, 195)",
  };
  // Some stored pages hold a null among their objects.
  const canvas_json = { backgroundColor: "#ffffff", objects: [null, label] };
  const item = { item_id: "item.1", pages: { objects: [{ item_page_id: "item_page.1", canvas_json }] } };
  const page = await editor.open({ editedItem: item });
  const slider = page.getByRole("slider", { name: "Color Selector" });
  const colors: (string | null)[] = [];
  for (const tool of [":pen-tool", ":highlighter-tool", ":hand-tool"]) {
    await press(page, tool);
    colors.push(await slider.getAttribute("aria-valuetext"));
  }
  expect(colors).toEqual(["sky blue", "bright yellow", "red"]);
});

/**
 * Opens the editor with a template item, which the tests below use as their worksheet.
 */
const WORKSHEET = { promptObj: { template_item_id: "item.1" } };

test("on phones and tablets the tools cover no line of a worksheet, and make new texts no smaller", async ({
  editor,
}) => {
  const page = await editor.open(WORKSHEET);
  /** How far the page's edge is from what the tools cover. */
  const distance = () =>
    page.evaluate(() => {
      const tools = document.querySelectorAll('[aria-label="Creative Tools"] [role="button"]');
      const sheet = document.querySelector('[data-testid=":drawing-canvas"]')!;
      // The right edge of the tool that reaches furthest. The 0 stands in when no button is found,
      // or when all of them lie left of the window, where they cover nothing.
      const reach = Math.max(0, ...[...tools].map((tool) => tool.getBoundingClientRect().right));
      return Math.round(sheet.getBoundingClientRect().left - reach);
    });
  for (const [width, height] of [
    [360, 640],
    [844, 390],
    [1024, 1366],
    [768, 1024],
  ]) {
    await page.setViewportSize({ width, height });
    // Exactly 0 is asked for: a negative distance means that tools cover the sheet, and a positive
    // one that room is wasted.
    await expect.poll(distance, { message: `${width} × ${height}` }).toBe(0);
  }
  await press(page, ":label-button");
  await page.keyboard.type("Roots");
  // Read at 768 × 1024, the last size of the loop, where the tools take their share of the width.
  expect((await look(page)).map(({ fontSize }) => fontSize)).toEqual([40]);
  await press(page, ":show-hide-button");
  await expect.poll(distance).toBe(0);
});

test("a double click begins an answer on the first line of a selected sheet, and right above the pens", async ({
  editor,
}) => {
  const size = { width: 724, height: 1024 };
  const { buffer } = await photo("#ffffff", size.width, size.height);
  const src = `data:image/png;base64,${buffer.toString("base64")}`;
  const middle = { left: 0, top: 0, originX: "center", originY: "center" };
  const sheet = { type: "image", src, ...size, ...middle, selectable: true, kivoraLockStatus: "locked" };
  const pageData = [{ id: "item_page.1", fabricData: { objects: [sheet] } }];
  const page = await editor.open();
  for (const [width, height] of [
    [1366, 633],
    [911, 433],
    [768, 1024],
    [1024, 768],
  ]) {
    await page.setViewportSize({ width, height });
    // Each size starts from the stored sheet again, so texts from the size before aren't counted.
    await show(page, { ...WORKSHEET, recoveredAutosaveData: { pageData } });
    await press(page, ":hand-tool");
    const canvas = (await page.getByTestId(":drawing-canvas").boundingBox())!;
    const x = canvas.x + canvas.width / 2;
    const pens = (await page.getByTestId(":pen-select").boundingBox())!.y;
    // The two places are 30 pixels below the top of the canvas and 30 pixels above the pens.
    for (const y of [canvas.y + 30, pens - 30]) {
      await page.mouse.click(x, canvas.y + canvas.height / 2);
      // The rotate button shows that the sheet is selected. Without this wait the double click
      // might meet a sheet that isn't selected yet.
      await page.getByTestId(":rotate-background-image").waitFor();
      await clickTwiceAt(page, { x, y });
      await page.keyboard.type("Ana");
      await page.keyboard.press("Escape");
    }
    const texts = (await look(page)).map(({ text }) => text);
    // Width and height are part of the comparison only so that a failure names the size it
    // happened at. The sheet itself has no text, hence the undefined.
    expect([width, height, ...texts]).toEqual([width, height, undefined, "Ana", "Ana"]);
  }
});

/** Once they stand still. */
const seesPens = (page: Page) =>
  page.getByTestId(":pen-select").evaluate(async (pens) => {
    // `finished` rejects when an animation is cancelled, so `allSettled` is used: a cancelled
    // movement also counts as over.
    await Promise.allSettled(pens.getAnimations().map(({ finished }) => finished));
    // Pens that have slid below the window have their top at or beyond `innerHeight`.
    return pens.getBoundingClientRect().top < innerHeight;
  });

/**
 * The two places differ only in x. A short word at 250 stays clear of the pens, while a long line
 * from there runs into them.
 */
const BETWEEN_PENS = { x: 583, y: 610 };
const BESIDE_PENS = { x: 250, y: 610 };

/**
 * Writes and ends a first label, then begins a second one with a double click at the given place.
 * That second text is left open, since the callers check the pens while it is being written.
 */
async function writeAt(page: Page, place: { x: number; y: number }, text = "hop"): Promise<void> {
  await press(page, ":label-button");
  await page.keyboard.type("Frogs");
  await page.keyboard.press("Escape");
  // The others make room for it.
  await page.getByTestId(":hand-tool").waitFor();
  await clickTwiceAt(page, place);
  await page.keyboard.type(text);
}

test("the pens leave the lowest line of a worksheet to whoever writes among them", async ({ editor }) => {
  // Each row gives the attributes, the place, the text and whether the pens stay in sight. The
  // last row writes at the same place as the first, but without a worksheet, so the pens stay.
  for (const [attributes, place, text, isSeen] of [
    [WORKSHEET, BETWEEN_PENS, "hop", false],
    [WORKSHEET, BESIDE_PENS, "hop", true],
    [WORKSHEET, BESIDE_PENS, "hop and hop and hop and hop and hop and hop and hop", false],
    [{}, BETWEEN_PENS, "hop", true],
  ] as const) {
    const page = await editor.open(attributes);
    await page.setViewportSize(LAPTOP);
    await writeAt(page, place, text);
    await expect.poll(() => seesPens(page)).toBe(isSeen);
    await page.keyboard.press("Escape");
    await expect.poll(() => seesPens(page)).toBe(true);
    // Whoever opens it again sees it before the first letter.
    await page.mouse.click(place.x, place.y);
    await expect.poll(() => seesPens(page)).toBe(isSeen);
    expect((await look(page)).map(({ text }) => text)).toEqual(["Frogs", text]);
  }
});

test("in a response frame that reaches down to the pens, only words make them step aside", async ({
  editor,
}) => {
  const middle = { left: 0, originX: "center", originY: "center" };
  // An invisible area of 1000 × 600 around the middle, so it ends at 300. The frame's centre is at
  // 100 and half its height is 200, so it ends at 300 as well, right at the lower edge.
  const area = { type: "rect", kivoraImplicitBounds: true, top: 0, width: 1000, height: 600, opacity: 0 };
  const frame = { type: "kivoraShortcut", toolTypes: ["text"], guid: 1, top: 100, width: 600, height: 400 };
  const objects = [area, frame].map((object) => ({ ...middle, ...object }));
  const pageData = [{ id: "item_page.1", fabricData: { objects } }];
  const page = await editor.open();
  await page.setViewportSize(LAPTOP);
  await show(page, { ...WORKSHEET, recoveredAutosaveData: { pageData } });
  await page.mouse.click(683, 400);
  // Twelve line breaks carry "hop" down to the thirteenth line. Before that the frame may reach
  // the pens, but no words do.
  await page.keyboard.type(`Frogs${"\n".repeat(12)}hop`);
  await expect.poll(() => seesPens(page)).toBe(false);
  await page.keyboard.press("Control+A");
  await page.keyboard.type("Frogs");
  await expect.poll(() => seesPens(page)).toBe(true);
});

test("on a small screen the link of a picture that fills the page stands at its edge", async ({ editor }) => {
  const page = await editor.open();
  await page.setViewportSize({ width: 700, height: 900 });
  const src = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 700, height: 900 });
    return canvas.toDataURL("image/png");
  });
  const whole = { left: 0, top: 0, width: 700, height: 900, originX: "center", originY: "center" };
  const kivoraLink = { type: "external", destination: "https://beans.test" };
  const photo = { type: "image", src, src_S3id: "photo", kivoraLink, ...whole };
  const canvas_json = { backgroundColor: "#ffffff", objects: [photo] };
  const pages = { objects: [{ item_page_id: "item_page.1", canvas_json }] };
  await show(page, { editedItem: { item_id: "item.1", pages } });
  // The middle of the button, measured from the canvas's left edge, so the place of the canvas in
  // the window doesn't matter.
  const place = async () => {
    const button = (await page.getByTestId(":link-action-button").boundingBox())!;
    return button.x + button.width / 2 - (await page.getByTestId(":drawing-canvas").boundingBox())!.x;
  };
  // Where a wide one has the button of the caption.
  await expect.poll(place).toBeCloseTo(30, 0);
});

test("a microphone that is refused is explained, and the page goes on", async ({ editor }) => {
  const page = await editor.open();
  await stroke(page, [300, 300], [500, 400]);
  await page.evaluate(() => {
    // Rejects as a browser does when the user refuses. The same replacement answers for the camera
    // later in the test.
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException("", "NotAllowedError"));
  });
  await press(page, ":add-recording");
  await page
    .getByRole("dialog", { name: /microphone/i })
    .getByRole("button", { name: "OK" })
    .click();
  await press(page, ":more-options-menu");
  await press(page, ":add-voice");
  await press(page, ":add-voice-caption");
  await page
    .getByRole("dialog", { name: /microphone/i })
    .getByRole("button", { name: "OK" })
    .click();
  await page.keyboard.press("Escape");
  await press(page, ":add-photo-menu");
  await press(page, ":add-photo");
  await page
    .getByRole("dialog", { name: /camera/i })
    .getByRole("button", { name: "OK" })
    .click();
  await waitForPage(page);
  // The drawing is untouched, and the label for the voice stays although nothing was recorded. The
  // refused camera adds nothing.
  expect(summary(await look(page))).toEqual([
    ["group", undefined],
    ["textbox", "Listen"],
  ]);
});

test("what the phone app films goes up with its picture, and photos are left to the browser if the app takes none", async ({
  editor,
}) => {
  const page = await editor.open();
  const { buffer } = await photo("#e8a33d");
  await page.evaluate((picture) => {
    const asset = (mimeType: string, data: string) => ({
      assetUrl: `data:${mimeType};base64,${data}`,
      mimeType,
      fileName: "film",
      fileSize: data.length,
    });
    const shot = asset("image/png", picture);
    const film = { ...asset("video/mp4", "AAAA"), thumbnail: shot };
    // Plays the app's side of the bridge: it answers at once under the id of the message, with the
    // picture for "takePhoto" and with the film for any other action.
    const postMessage = ({ messageId, action }: { messageId: string; action: string }) =>
      nativeBridgeMessageHandler.respond(messageId, action === "takePhoto" ? shot : film);
    Object.assign(window, { webappBridge: { messageHandlers: { camera: { postMessage } } } });
    // Only filming is registered at first, so the photo asked for below goes to the browser's
    // camera, which the test leaves by its exit button.
    nativeBridgeMessageHandler.register({ camera: ["takeVideo"] });
  }, buffer.toString("base64"));
  await show(page, { initialSelectedCreativeTool: "video" });
  await press(page, ":add-photo-menu");
  await press(page, ":add-photo");
  await page.getByTestId(":exit-button").click();
  await waitForPage(page);

  // An app that takes both.
  await page.evaluate(() => nativeBridgeMessageHandler.register({ camera: ["takeVideo", "takePhoto"] }));
  await press(page, ":add-photo-menu");
  await press(page, ":add-photo");
  await page.getByTestId(":context-menu-collapsed").waitFor();
  expect(objectsOn(await finish(page))).toMatchObject([
    { type: "kivoraVideo", src_S3id: expect.any(String), videoSrc_S3id: expect.any(String) },
    { type: "image", src_S3id: expect.any(String) },
  ]);
});

test("what the phone app's camera answers late leads nobody away", async ({ editor }) => {
  const page = await editor.open();
  // Resolves with the id of the app's message and sends no answer, so the camera request stays
  // open while the editor is opened again.
  const answerTo = await page.evaluate(() => {
    nativeBridgeMessageHandler.register({ camera: ["takePhoto"] });
    return new Promise<string>((resolve) => {
      const postMessage = ({ messageId }: { messageId: string }) => resolve(messageId);
      Object.assign(window, { webappBridge: { messageHandlers: { camera: { postMessage } } } });
      void editorHost.open({ initialSelectedCreativeTool: "image" });
    });
  });
  await show(page);
  await page.evaluate((messageId) => {
    // Clears the calls made so far. Whatever is in the list afterwards comes from the late answer
    // or from the stroke that follows.
    editorHost.calls.length = 0;
    nativeBridgeMessageHandler.respond(messageId, { kind: "error", errorCode: "unknown" });
  }, answerTo);
  await stroke(page, [300, 300], [500, 300]);
  await expect.poll(() => page.evaluate(() => editorHost.calls)).toEqual([]);
  expect(await page.getByRole("dialog").count()).toBe(0);
});

test("a hand that rests on the colours chooses none while a finger draws", async ({ pieces }) => {
  const page = await openEditor(pieces, {}, { hasTouch: true });
  const device = await page.context().newCDPSession(page);
  const touch = (
    type: "touchStart" | "touchMove" | "touchEnd",
    ...touchPoints: { x: number; y: number; id: number }[]
  ) => device.send("Input.dispatchTouchEvent", { type, touchPoints });
  const { x, y, width, height } = (await page.getByRole("group", { name: "Color Selector" }).boundingBox())!;
  const hand = { x: x + width / 2, y: y + height / 2, id: 2 };
  // Every event lists the fingers that are down, so a resting hand has to be repeated in the start
  // and in both moves. The empty list at the end lifts them all.
  const draw = async (top: number, ...others: (typeof hand)[]) => {
    await touch("touchStart", ...others, { x: 300, y: top, id: 1 });
    await touch("touchMove", ...others, { x: 400, y: top + 20, id: 1 });
    await touch("touchMove", ...others, { x: 500, y: top, id: 1 });
    await touch("touchEnd");
  };
  await draw(200);
  // The hand goes down in the middle of the colours before the finger does. The stroke at 200,
  // drawn without it, gives the colour to compare with.
  await touch("touchStart", hand);
  await draw(300, hand);
  const [layer] = await look(page);
  const [first, second] = layer.objects!.map(({ stroke }) => stroke);
  expect(second).toBe(first);
});

test("a double click leads from one text to the next, also where the menu of the first one comes", async ({
  pieces,
}) => {
  const page = await openEditor(pieces, {}, { hasTouch: true });
  const menu = page.getByTestId(":context-menu-collapsed");
  await press(page, ":label-button");
  // Noted while the label is empty. The double click goes to this point later, where the first
  // text's menu would be.
  const belowFirst = await middleOf(menu);
  await page.keyboard.type("Zebra");
  await clickTwiceAt(page, belowFirst);
  const belowSecond = await middleOf(menu);
  await page.keyboard.type("cold roots");
  // A finger only ends the text there, and the menu stays closed.
  await tapFast(page, belowSecond.x, belowSecond.y, 1);
  await menu.waitFor();
  expect((await look(page)).map(({ text }) => text)).toEqual(["Zebra", "cold roots"]);
});

test("the pens come back to a worksheet when no second press can begin its next line any more", async ({
  pieces,
}) => {
  const page = await openEditor(pieces, WORKSHEET, { viewport: LAPTOP, hasOwnClock: true });
  await writeAt(page, BETWEEN_PENS);
  await expect.poll(() => seesPens(page)).toBe(false);
  // Moves the page's clock ahead and stops it there. From now on its timers advance only through
  // `runFor`, so the two checks below don't depend on the machine's speed.
  await page.clock.pauseAt(Date.now() + 1000);
  await page.mouse.click(BETWEEN_PENS.x + 100, BETWEEN_PENS.y);
  // After 400 ms a second press could still make a double click, so the pens stay away. A further
  // 200 ms, 600 in all, ends that chance and brings them back.
  await page.clock.runFor(400);
  expect(await seesPens(page)).toBe(false);
  await page.clock.runFor(200);
  await expect.poll(() => seesPens(page)).toBe(true);
});
