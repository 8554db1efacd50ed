/*
 * Drives the editor in a browser and checks the objects it hands over when Done is pressed. Tests
 * of filled frames build their sheet with `activityPage` and open it as a student; tests of
 * templates open an empty one as a teacher. `pressPage` turns units of the page into window pixels
 * by measuring the canvas at that moment, so the layout has to be settled before it is called.
 * `look` presses Done, returns the objects without the page's mark and clears the result, which
 * lets a test go on working and look again.
 */
import type { Page } from "playwright-core";
import sharp from "sharp";
import type { SavedObject } from "../src/canvas";
import type { PageUploadData } from "../src/creative_tools/host";
import { DEMO } from "../service/people/demo";
import { expect, finish, hasSaid, look, press, test, waitForPage } from "./creative_tools_page";
import { pass } from "./post_page";
import { finishRecording, recordASecond, silence } from "./recording";

/**
 * Goes in as the second argument of `editor.open`, which signs in this person and opens the editor
 * in this role. Without it a test runs as the demo student.
 */
const TEACHER = { person: DEMO.teacher, role: "teacher" };
const TEMPLATE = { creativeFlowType: "create_template", attachmentTargetType: "prompt" };

/** A page of 1000 by 700 with a response frame in each quarter. */
function activityPage(...toolTypes: string[][]) {
  // These are centres, measured from the middle of the page, so x runs from -500 to 500 and y from
  // -350 to 350. A frame of 300 by 200 at [-250, -175] covers -400 to -100 across and -275 to -75
  // down. There are four places, so a fifth list of tools would find none.
  const places = [
    [-250, -175],
    [250, -175],
    [-250, 130],
    [250, 130],
  ];
  // The position of an argument decides the quarter and the `guid`: the third list gives guid 3,
  // lower left. In `fabricData.objects` it also stands at index 3, because the mark of the page
  // comes first.
  const objects = toolTypes.map((types, index) => ({
    type: "kivoraShortcut",
    toolTypes: types,
    guid: index + 1,
    left: places[index][0],
    top: places[index][1],
    width: 300,
    height: 200,
    originX: "center",
    originY: "center",
    scaleX: 1,
    scaleY: 1,
    kivoraLockStatus: "locked",
  }));
  // Invisible, but it carries the size of the page. `objectsOn` filters it out by
  // `kivoraImplicitBounds`, so `look` doesn't return it while `finish` does.
  const mark = { type: "rect", kivoraImplicitBounds: true, width: 1000, height: 700, left: 0, top: 0 };
  return {
    recoveredAutosaveData: {
      pageData: [
        {
          id: "item_page.11111111-1111-4111-8111-111111111111",
          linkRefId: "11111111-1111-4111-8111-111111111112",
          fabricData: {
            objects: [{ ...mark, originX: "center", originY: "center", opacity: 0 }, ...objects],
            background: "#ffffff",
            backgroundColor: "#ffffff",
          },
          videoData: null,
          captionData: { text: null, audio: null, audioCaptionDuration: null },
        },
      ],
    },
  };
}

/** Presses a point of the page, in its own units. */
async function pressPage(page: Page, x: number, y: number): Promise<void> {
  // Measured anew at each press, since the canvas changes its size with the window.
  const box = (await page.getByTestId(":drawing-canvas").boundingBox())!;
  // The page is fitted into the canvas whole, so the tighter side decides. A canvas 500 wide and
  // at least 350 high gives 0.5, and x = -250 then lies 125 pixels left of the middle.
  const scale = Math.min(box.width / 1000, box.height / 700);
  await page.mouse.click(box.x + box.width / 2 + x * scale, box.y + box.height / 2 + y * scale);
}

/**
 * Reduces objects to what the tests compare. An empty frame shows `undefined` as its tools,
 * because it has `toolTypes` and not `createdFromShortcutToolTypes`. Rounding absorbs the small
 * fractions that placing and scaling leave.
 */
const kinds = (objects: SavedObject[]) =>
  objects.map(({ type, createdFromShortcutToolTypes: tools, left, top }) => [
    type,
    tools?.join(),
    Math.round(left!),
    Math.round(top!),
  ]);

test("what students make fills the response frames that asked for it, and gives way to them again", async ({
  editor,
}) => {
  // The order of the lists fixes where each tool is pressed below: text upper left, voice upper
  // right, camera lower left, drawing with recording lower right.
  const page = await editor.open(activityPage(["text"], ["voice"], ["camera"], ["drawAndRecord"]));
  await pressPage(page, -250, -175);
  await page.keyboard.type("Roots");
  await pressPage(page, 0, 0);

  // The frames leave a strip from -100 to 100 free in the middle, so the press at 0, 0 before this
  // one hit none of them and only left the text.
  await pressPage(page, 250, -175);
  await recordASecond(page);
  await finishRecording(page);

  await pressPage(page, -250, 130);
  // `videoWidth` is 0 until the camera's stream has delivered its size, and `waitForFunction` goes
  // on waiting while it gets 0 or undefined.
  await page.waitForFunction(() => document.querySelector("video")?.videoWidth);
  await page.getByTestId(":take-photo-button").first().click();
  await waitForPage(page);

  await pressPage(page, 250, 130);
  // Ends the countdown early, so that the recorded second doesn't begin with waiting.
  await press(page, ":complete-countdown-button");
  await recordASecond(page);
  await press(page, ":done-recording");
  await waitForPage(page);

  const filled = await look(page);
  // Each answer takes over the centre of its frame and remembers its tools. A sound becomes a
  // textbox as well, so only the tools tell it from the written answer.
  expect(kinds(filled)).toEqual([
    ["textbox", "text", -250, -175],
    ["textbox", "voice", 250, -175],
    ["image", "camera", -250, 130],
    ["kivoraVideo", "drawAndRecord", 250, 130],
  ]);
  // Who breaks off another one, elsewhere by then, still has the first.
  await pressPage(page, 370, 190);
  await press(page, ":add-recording");
  await press(page, ":re-record");
  await press(page, ":complete-countdown-button");
  await recordASecond(page);
  // The recording is still running here: adding a page takes the editor to page 2 before the
  // recording is given up.
  await press(page, ":view-multipage-nav");
  await press(page, ":add-page");
  await page.getByLabel("View Page 2").waitFor();
  await press(page, ":exit-button");
  await page.getByRole("button", { name: "Exit Recording" }).click();
  await waitForPage(page);
  // The next press needs page 1 on screen. `look` alone would not, as it reads the first page
  // whichever one is shown.
  await page.getByLabel("View Page 1").click();
  await waitForPage(page);
  expect(kinds(await look(page))).toEqual(kinds(filled));
  await pressPage(page, 370, 190);
  // The press at 370, 190 lies inside the fourth frame, which covers 100 to 400 across and 30 to
  // 230 down, so the key deletes the video there.
  await page.keyboard.press("Delete");
  expect(kinds(await look(page)).at(-1)).toEqual(["kivoraShortcut", undefined, 250, 130]);
});

test("a recording for a frame leaves the page its shape, also on an upright screen", async ({ editor }) => {
  const page = await editor.open(activityPage(["drawAndRecord"]));
  await page.setViewportSize({ width: 500, height: 800 });
  const canvasWidth = async () => (await page.getByTestId(":drawing-canvas").boundingBox())!.width;
  // The new window size reaches the canvas a little later. `pressPage` measures only once, so
  // without this wait it could aim with the old scale.
  await expect.poll(canvasWidth).toBe(500);
  await pressPage(page, -250, -175);
  await press(page, ":complete-countdown-button");
  await recordASecond(page);
  await press(page, ":done-recording");
  await waitForPage(page);
  // `finish` instead of `look`, because the mark of the page is what has to be checked here and
  // `look` leaves it out.
  const { pages, sortedPageIds } = await finish(page);
  const { fabricData } = pages[sortedPageIds[0]] as PageUploadData;
  // The 700 of the mark shows that the page kept its shape on a screen higher than wide. The
  // height of the video is left open.
  expect(fabricData.objects.map(({ type, height }) => [type, height])).toEqual([
    ["rect", 700],
    ["kivoraVideo", expect.any(Number)],
  ]);
});

test("written answers look alike and fit their frames on phones, and a frame that is left empty stays", async ({
  editor,
}) => {
  const page = await editor.open(activityPage(["text"], ["text"], ["text"]));
  await page.setViewportSize({ width: 500, height: 800 });
  const canvasWidth = async () => (await page.getByTestId(":drawing-canvas").boundingBox())!.width;
  await expect.poll(canvasWidth).toBe(500);
  // The third frame is touched and left without a letter, which must not use it up.
  await pressPage(page, -250, 130);
  await pressPage(page, 0, 0);
  for (const x of [-250, 250]) {
    await pressPage(page, x, -175);
    await page.keyboard.type("Roots");
    await pressPage(page, 0, 0);
    await page.keyboard.press("Escape");
  }
  // The frame that stayed empty comes first although it was the last in the sheet: the two answers
  // stand after it.
  const [frame, ...answers] = await look(page);
  expect(frame).toMatchObject({ type: "kivoraShortcut", guid: 3, kivoraLockStatus: "locked" });
  const style = {
    fontFamily: "Quicksand",
    fontWeight: "400",
    fontSize: 15,
    backgroundColor: "rgba(0, 0, 0, 0.0)",
  };
  // Against an array `toMatchObject` also compares the length, so exactly two answers must follow
  // the frame.
  expect(answers).toMatchObject([style, style]);

  // Also for whoever takes back that they have touched it.
  await pressPage(page, -250, 130);
  // The pause keeps Undo from coming right on the heels of the press on the frame.
  await pass(page, 300);
  await press(page, ":undo-button");
  // `frame` was taken before this second touch, and the comparison is deep: guid, lock and
  // position must all be as they were.
  expect(await look(page)).toContainEqual(frame);
});

test("a text that is dropped into a frame of a worksheet has the frame's size as its own", async ({
  editor,
}) => {
  const worksheet = { promptObj: { template_item_id: "item.template" } };
  const page = await editor.open({ ...activityPage(["text"], ["text"]), ...worksheet });
  await page.keyboard.press("t");
  await page.keyboard.type("Roots");
  await page.keyboard.press("Escape");
  // The new text is the last object on the page. The defaults stand in for fields that a saved
  // object may lack.
  const { left = 0, top = 0, height = 0, scaleY = 1 } = (await look(page)).at(-1)!;
  const box = (await page.getByTestId(":drawing-canvas").boundingBox())!;
  const scale = Math.min(box.width / 1000, box.height / 700);
  const move = (x: number, y: number) =>
    page.mouse.move(box.x + box.width / 2 + x * scale, box.y + box.height / 2 + y * scale, { steps: 8 });
  // `top` is taken as the middle of the text, so half its scaled height further down is its lower
  // edge, and the drag starts there.
  await move(left, top + (height * scaleY) / 2);
  await page.mouse.down();
  // The middle of the second frame. The move goes in eight steps, so the editor sees a drag and
  // not a single jump.
  await move(250, -175);
  await page.mouse.up();
  const answer = (await look(page)).find(({ type }) => type === "textbox")!;
  // Width times scale is the size on the page. It must be the 300 of the frame, however the two
  // factors share it.
  expect(Math.round(answer.width! * answer.scaleX!)).toBe(300);
});

test("an answer in a frame that touches the next one keeps its letters, and leaves that free", async ({
  editor,
}) => {
  const sheet = activityPage(["text"], [], ["text"]);
  // These are the sheet's own objects, not copies: what is assigned to them below is in the sheet
  // the next time `answer` opens it. Index 0 is the mark, so `objects[1]` is the first frame.
  const { objects } = sheet.recoveredAutosaveData.pageData[0].fabricData;
  // The frames are 200 high, and the second one begins 10 above the end of the first.
  Object.assign(objects[3], { top: 15 });
  // Opens the sheet afresh each time, so no answer meets the one before it. `letters` is the font
  // size as it appears on the page, and `end` the lower edge of the text.
  const answer = async (text: string) => {
    const page = await editor.open({ ...sheet, promptObj: { template_item_id: "item.template" } });
    await pressPage(page, -250, -175);
    await page.keyboard.insertText(text);
    await page.keyboard.press("Escape");
    const label = (await look(page)).find(({ type }) => type === "textbox")!;
    const end = label.top! + (label.height! * label.scaleY!) / 2;
    return { letters: (label.fontSize as number) * label.scaleY!, end };
  };
  const short = await answer("Roots");
  // 246 characters, far more than the frame holds at the size of the short answer, so the letters
  // have to shrink.
  const long = await answer("Roots drink the water that a bean needs. ".repeat(6));
  expect(Math.round(short.letters)).toBe(25);
  expect(long.letters).toBeLessThan(short.letters);
  // The first frame ends at -175 + 100 = -75, so the long text may reach less than 5 beyond it.
  expect(long.end).toBeLessThan(-70);
  // A word that is too long for its frame leaves the next one beside it free.
  Object.assign(objects[1], { width: 80 });
  // The first frame now covers -290 to -210. This one, 300 wide around -50, begins at -200, which
  // leaves a gap of 10 for a word of 14 letters.
  Object.assign(objects[2], { left: -50, top: -170 });
  const word = await answer("Photosynthesis");
  expect(word.letters).toBeLessThan(short.letters);
});

test("an answer in a frame beside a photo of paper has the letters of the page", async ({ editor }) => {
  const paper = { width: 200, height: 700 };
  const photo = await sharp({ create: { ...paper, channels: 3, background: "#ffffff" } })
    .png()
    .toBuffer();
  const src = `data:image/png;base64,${photo.toString("base64")}`;
  const middle = { left: 0, top: 0, originX: "center", originY: "center" };
  for (const tool of ["text", "voice"]) {
    // Built anew for each tool, because the lines below change its objects.
    const sheet = activityPage([tool]);
    const { objects } = sheet.recoveredAutosaveData.pageData[0].fabricData;
    Object.assign(objects[0], paper);
    // The frame then covers -500 to -200 and lies wholly beside the paper, which reaches from -100
    // to 100.
    Object.assign(objects[1], { left: -350 });
    // Placed at the front of the list, so that it is drawn beneath the frame. This has to follow
    // the two assignments above, as it shifts every index by one.
    objects.unshift({ type: "image", src, ...paper, ...middle } as never);
    const page = await editor.open({ ...sheet, promptObj: { template_item_id: "item.template" } });
    await pressPage(page, -350, -175);
    if (tool === "text") {
      await page.keyboard.insertText("Roots");
    } else {
      await recordASecond(page);
      await finishRecording(page);
    }
    const label = (await look(page)).find(({ type }) => type === "textbox")!;
    // The tool is compared along with the size, so that a failure tells which round it was.
    expect([tool, Math.round((label.fontSize as number) * label.scaleY!)]).toEqual([tool, 25]);
  }
});

test("of two sounds for one frame the first fills it, and the second stands in sight", async ({ editor }) => {
  const page = await editor.open(activityPage(["upload"]));
  // The wait begins before the press that opens the chooser; begun afterwards, it could miss the
  // event.
  const chooser = page.waitForEvent("filechooser");
  await pressPage(page, -250, -175);
  const sound = { mimeType: "audio/wav", buffer: silence(1) };
  await (await chooser).setFiles(["bird.wav", "frog.wav"].map((name) => ({ ...sound, name })));
  // The page reaches 500 to each side of its middle and 350 up and down, and a label counts as in
  // sight when its position is within that.
  const isInSight = ({ left = 0, top = 0 }: SavedObject) => Math.abs(left) < 500 && Math.abs(top) < 350;
  expect((await look(page)).map((label) => [label.text, isInSight(label)])).toEqual([
    ["Listen", true],
    ["Listen", true],
  ]);
});

test("a page asks for one video at most", async ({ editor }) => {
  const page = await editor.open(TEMPLATE, TEACHER);
  await press(page, ":add-shortcut");
  await press(page, ":video-shortcut-button");
  // Searches all words that were noted since the page was opened, so the message may already have
  // vanished.
  await hasSaid(page, "Some tools may be unavailable");
  await press(page, ":studentChoice-shortcut-button");
  await page.mouse.click(300, 100);
  await hasSaid(page, "Video actions will be disabled for this frame.");
  // Both frames stay, but the second, which leaves the choice to students, comes without video
  // because the first has taken it.
  expect((await look(page)).map(({ toolTypes }) => toolTypes?.includes("video"))).toEqual([true, false]);
});

test("the answers of a question change with it, and stay where a teacher has put them", async ({
  editor,
}) => {
  const page = await editor.open(TEMPLATE, TEACHER);
  // Looked up inside the dialog, because the Done button of the editor has the same test id.
  const confirm = () => page.getByRole("dialog").getByTestId(":green-check").click();
  const labels = async () => (await look(page)).filter(({ type }) => type === "textbox");
  const texts = async () => (await labels()).map(({ text }) => text);

  await press(page, ":add-question");
  await page.getByLabel("Response Type").click();
  await page.getByRole("option", { name: /Drag/ }).click();
  await page.getByTestId(":edit-question-text").fill("What do roots do?");
  const addOption = page.getByTestId(":add-response-option").getByRole("textbox");
  for (const answer of ["Drink", "Sing"]) await addOption.pressSequentially(answer);
  await page.getByTestId(":response-option-correctness-button").first().click();
  await confirm();
  expect(await texts()).toEqual(["What do roots do?", "Drink", "Sing"]);
  // The place of "Sing", the third label, to be compared once that answer has been rewritten.
  const [, , before] = await labels();

  await page.mouse.click(460, 300);
  await press(page, ":context-menu-collapsed");
  await press(page, ":edit-question");
  // `nth` counts from 0, so this is the second answer: "Sing" becomes "Dance" in its own row.
  await page.getByTestId(":response-option-row").nth(1).getByRole("textbox").fill("Dance");
  await addOption.pressSequentially("Hold");
  await confirm();
  expect(await texts()).toEqual(["What do roots do?", "Drink", "Dance", "Hold"]);
  const [, , after] = await labels();
  expect([after.left, after.top]).toEqual([before.left, before.top]);

  // Whoever retypes the heading on the page asks that from then on.
  await page.mouse.click(800, 300);
  await page.mouse.dblclick(460, 110);
  // Selects the whole heading, so that typing replaces it instead of adding to it.
  await page.keyboard.press("Control+a");
  await page.keyboard.type("What can roots do?");
  await page.mouse.click(800, 300);
  await expect.poll(async () => (await texts())[0]).toBe("What can roots do?");
  // Asks the store too, since the text on the page and the stored question could differ.
  const asked = await page.evaluate(() => Object.values(editorHost.questionStore.getAllQuestions()));
  expect(asked.map(({ questionText }) => questionText)).toEqual(["What can roots do?"]);
});

test("the card of a question grows with its answers", async ({ editor }) => {
  const page = await editor.open(TEMPLATE, TEACHER);
  const answer = async (...texts: string[]) => {
    const addOption = page.getByTestId(":add-response-option").getByRole("textbox");
    for (const text of texts) await addOption.pressSequentially(text);
  };
  const confirm = () => page.getByRole("dialog").getByTestId(":green-check").click();
  await press(page, ":add-question");
  await page.getByTestId(":edit-question-text").fill("Which part drinks?");
  await answer("Root", "Leaf");
  await page.getByTestId(":response-option-correctness-button").first().click();
  await confirm();
  await press(page, ":context-menu-collapsed");
  await press(page, ":edit-question");
  // Makes seven answers together with the first two.
  await answer("Stem", "Bud", "Seed", "Bark", "Thorn");
  await confirm();
  // With the two answers that it had at first it was 420 high.
  const [card] = await look(page);
  // `top` is the middle of the card, so half of 800 above it is its upper edge. For that edge to
  // stay at or below -512, `top` must be at least -112.
  expect(card).toMatchObject({ type: "kivoraQuestionWidget", height: 800 });
  // The question itself is still on the page.
  expect(card.top! - 800 / 2).toBeGreaterThanOrEqual(-512);
  // A tap of whoever writes the question is no answer: every student would begin with it.
  for (const y of [330, 430]) await page.mouse.click(512, y);
  expect(await page.evaluate(() => editorHost.questionStore.getAllResponses())).toEqual({});
});
