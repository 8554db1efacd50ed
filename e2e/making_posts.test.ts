/*
 * Drives the pages for making and editing posts in a browser, then checks the result on screen and
 * in the service's database. A test signs in, steps through the page with the shared helpers,
 * waits for the feed and only then reads the newest row of `item`, because before that the newest
 * row may still be an older post. Several tests change demo rows directly, either to set the scene
 * or to pull something away while a post is half made.
 */
import { PDFDocument, PDFName } from "pdf-lib";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { onTestFinished } from "vitest";
import { DEMO } from "../service/people/demo";
import { clickTwice } from "./fast_presses";
import { expect, test, type Kivora } from "./kivora";
import {
  beginPost,
  chooseFiles,
  draw,
  pressDone,
  pressNext,
  waitForCanvas,
  waitForFeed,
  waitForUploads,
} from "./post_page";
import { storedPost } from "./journal_page";
import { recordASecond } from "./recording";
import { comeAs, openAs } from "./sign_in";

/**
 * A row of `item` with one addition: `students` is no column but the comma-separated person ids
 * that the query in `newestPost` gathers from `item_person`.
 */
interface StoredPost {
  item_id: string;
  class_id: string;
  primary_item_type: string;
  /**
   * The tests meet -2 for a draft, 0 for what a student has just posted and 1 for what a teacher
   * has.
   */
  approval_status: number;
  text: string | null;
  audio_duration: number | null;
  num_pages: number;
  attachment: string | null;
  students: string;
}

/**
 * Goes by `create_date` alone, so nothing else may be posted between the step under test and this
 * call. The query sets no order for the ids in `students`, so a test with several of them should
 * count or sort them rather than compare the text.
 */
function newestPost({ service }: Kivora): StoredPost {
  return service.db.get<StoredPost>(
    `SELECT *, (SELECT group_concat(person_id) FROM item_person WHERE item_person.item_id = item.item_id) AS students
     FROM item ORDER BY create_date DESC LIMIT 1`,
  )!;
}

/** What the reports hear of from now on: how far people come with a new post. */
async function followSteps(page: Page): Promise<() => Promise<string[]>> {
  // Puts a recorder in the place of `ga`. It lives on `window`, so it has to be set after the page
  // has loaded, and a full reload would lose it along with what it has gathered.
  await page.evaluate(() => {
    const views: string[] = [];
    Object.assign(window, { views, ga: (...command: unknown[]) => views.push(JSON.stringify(command)) });
  });
  // Each call reads the list anew, which lets `expect.poll` ask until the last step has come in.
  return async () => {
    const views = await page.evaluate(() => (window as unknown as { views: string[] }).views);
    // Keeps what follows the prefix up to the closing quote of the JSON string:
    // "addItem-v2/note/addAudio" gives "note/addAudio". A view that ends in "note/" stays as
    // "note/", and commands without the prefix drop out.
    return views.flatMap((view) => /addItem-v2(?:-firstItem)?\/([^"]*)/.exec(view)?.[1] ?? []);
  };
}

/** A black page as office copiers keep their scans. */
function addScan(pdf: PDFDocument): void {
  const [width, height] = [400, 300];
  // Width and height as four bytes each, highest first: 400 becomes 0, 0, 1, 144 and 300 becomes
  // 0, 0, 1, 44.
  const size = [0, 0, width >> 8, width & 255, 0, 0, height >> 8, height & 255];
  // The first line has 400 black points, and each other the same as the one above.
  const bits = `001001101010000001101000000010111${"11".repeat(height - 1)}`;
  // 33 bits for the first line and 2 for each of the other 299 make 631, so there are 79 bytes,
  // and the last is filled up with one zero on the right. Without `padEnd` its bits would slide to
  // the wrong end.
  const points = bits.match(/.{1,8}/g)!.map((byte) => parseInt(byte.padEnd(8, "0"), 2));
  const region = [...size, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, ...points];
  // The 19 counts the bytes after it: 8 of `size` and 11 zeros. It has to change with them.
  const scan = [0, 0, 0, 0, 48, 0, 1, 0, 0, 0, 19, ...size, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0];
  // The length goes into a single byte. Here it is 8 + 10 + 79 = 97; a much higher page would pass
  // 255, and `Uint8Array.from` would wrap it without a word.
  scan.push(0, 0, 0, 1, 38, 0, 1, 0, 0, 0, region.length, ...region);
  const page = pdf.addPage([width, height]);
  const image = pdf.context.stream(Uint8Array.from(scan), {
    Type: "XObject",
    Subtype: "Image",
    Width: width,
    Height: height,
    ColorSpace: "DeviceGray",
    BitsPerComponent: 1,
    Filter: "JBIG2Decode",
  });
  page.node.setXObject(PDFName.of("Scan"), pdf.context.register(image));
  // PDF paints an image into a square of one by one, so the matrix stretches it to the whole page.
  // The name has to be the one under which the image was registered above.
  const contents = pdf.context.stream(`${width} 0 0 ${height} 0 0 cm /Scan Do`);
  page.node.set(PDFName.of("Contents"), pdf.context.register(contents));
}

test("a student writes a note, says it aloud and posts it, and finds it above what is pinned", async ({
  kivora,
}) => {
  const { readingClub } = DEMO;
  // Pins every post the class already has, so the new one comes first only if the feed puts it
  // above pinned posts.
  kivora.service.db.run("UPDATE item SET is_pinned = 1 WHERE class_id = @readingClub", { readingClub });
  const page = await openAs(kivora, "student", "/");
  // Has to come before `beginPost`, or the report of the first step would be missed.
  const getSteps = await followSteps(page);
  await beginPost(page, DEMO.readingClub, "note");
  await pressNext(page);
  await page.getByText("Your note is empty.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("textbox", { name: "Type a Note" }).fill("A frog sat on my hand.");
  await pressNext(page);
  await page.getByRole("button", { name: "Record" }).click();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  // While the recording still runs.
  await pressNext(page);
  await page.getByRole("button", { name: "Remove Voice Caption" }).waitFor();
  await pressNext(page);
  await waitForFeed(page);
  expect(newestPost(kivora)).toMatchObject({
    primary_item_type: "text",
    text: "A frog sat on my hand.",
    approval_status: 0,
    students: DEMO.student,
  });
  // Well below the second that is recorded, as the exact length varies from run to run.
  expect(newestPost(kivora).audio_duration).toBeGreaterThan(0.5);
  // The order counts, too: "itemPreview" comes twice, before and after the voice caption. The
  // empty step stands for the view "note/".
  await expect
    .poll(getSteps)
    .toEqual([
      "chooseType",
      ...["", "loading_item", "itemPreview", "addAudio", "itemPreview", "itemAdded"].map(
        (step) => `note/${step}`,
      ),
    ]);
  await page.getByTestId(":item-is-pinned").first().waitFor();
  await expect.poll(() => page.getByRole("article").first().innerText()).toContain("A frog sat on my hand.");
});

test("a child who finishes a draft hears that it is posted, and finds it above what is pinned", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  db.run("UPDATE person SET email = 'hana@kivora.test' WHERE person_id = 'person.hana'");
  const [draft] = db.column<string>(
    `SELECT item_id FROM item JOIN item_person USING (item_id)
     WHERE person_id = 'person.hana' AND approval_status = -2 AND class_id = @room12`,
    DEMO,
  );
  const page = await comeAs(kivora, "hana");
  // The order matters, as both rounds edit the same item. The first hands the draft in, so it
  // waits for approval at the top. The second only saves what is already handed in, and a pinned
  // post is first again.
  const outcomes = { "Posted. Waiting for Teacher Approval": /^Waiting for Teacher/, Saved: /^Pinned/ };
  for (const [said, top] of Object.entries(outcomes)) {
    await page.goto(`/#/item/${draft}/edit/class/${DEMO.room12}/user/person.hana`);
    await draw(page);
    await pressDone(page);
    await waitForFeed(page);
    // Only attached, since a status message for screen readers need not be visible.
    await page.getByRole("status").getByText(said, { exact: true }).waitFor({ state: "attached" });
    await expect.poll(() => page.getByRole("article").first().innerText()).toMatch(top);
  }
});

test("a draft is offered of what is a child's alone, and not of what others have, too, or the whole class", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  db.run("UPDATE person SET email = 'noor@kivora.test' WHERE person_id = 'person.noor'");
  // Who edits, whose journal it is, the caption that finds the post, and how often "Draft" should
  // be on the page. The second and third rows share a post, so only the person editing makes the
  // difference.
  for (const [person, id, caption, drafts] of [
    ["noor", "person.noor", "It was still warm.", 1],
    ["noor", "person.noor", "What we found under the big tree.", 0],
    ["teacher", DEMO.teacher, "What we found under the big tree.", 1],
    ["teacher", DEMO.teacher, "Our first rule", 0],
  ] as const) {
    const { item_id } = storedPost(kivora, caption);
    const page = await openAs(kivora, person, `/item/${item_id}/edit/class/${DEMO.room12}/user/${id}`);
    // `count` does not wait, so without this a 0 could just mean that the page was not there yet.
    await waitForCanvas(page);
    expect(await page.getByText("Draft", { exact: true }).count()).toBe(drafts);
  }
});

test("photos and the pages of a PDF are there to draw on", async ({ kivora }) => {
  const page = await comeAs(kivora, "student");
  await beginPost(page, DEMO.readingClub, "upload");
  const photo = async (background: string) => ({
    name: `${background}.png`,
    mimeType: "image/png",
    buffer: await sharp({ create: { width: 80, height: 60, channels: 3, background } })
      .png()
      .toBuffer(),
  });
  await chooseFiles(page, [await photo("red"), await photo("blue"), await photo("green")]);
  await page.getByText("You can add 7 more photos!").waitFor();
  // `force` skips Playwright's checks of whether the button can be clicked at that moment.
  await page.getByRole("button", { name: "Remove image." }).first().click({ force: true });
  // The wait is set up before the press, so uploads that the press starts are not missed. Two
  // remain of the three photos.
  await Promise.all([waitForUploads(page, 2), pressNext(page)]);
  await draw(page);
  await pressDone(page);
  await waitForFeed(page);
  expect(newestPost(kivora)).toMatchObject({ primary_item_type: "collection", num_pages: 2 });

  const pdf = await PDFDocument.create();
  addScan(pdf);
  for (let number = 0; number < 2; number++) pdf.addPage([200, 150]);
  await beginPost(page, DEMO.readingClub, "upload");
  // Only the content is wrong. The name and type are those of a PDF, and the good file below takes
  // them over.
  const broken = { name: "broken.pdf", mimeType: "application/pdf", buffer: Buffer.from("no PDF") };
  await chooseFiles(page, [broken]);
  await page.getByText("This PDF could not be read.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  // The document and its pages.
  const areUp = waitForUploads(page, 4);
  await chooseFiles(page, [{ ...broken, buffer: Buffer.from(await pdf.save()) }]);
  await areUp;
  await waitForCanvas(page);
  // Taken before anything is drawn. A highest value of 0 means that not one of the 100 points is
  // lighter than black in that channel, so the scan was really decoded; a blank page would be
  // white here.
  const middle = await page.screenshot({ clip: { x: 500, y: 500, width: 10, height: 10 } });
  expect((await sharp(middle).stats()).channels[0].max).toBe(0);
  await draw(page);
  await pressDone(page);
  await waitForFeed(page);
  const post = newestPost(kivora);
  expect(post).toMatchObject({ primary_item_type: "collection", num_pages: 3 });
  expect(JSON.parse(post.attachment!)).toMatchObject({ num_pages: 3, pictures: { length: 3 } });
});

test("a teacher says whose work it is, and may go back to it", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  await beginPost(page, DEMO.room12, "canvas");
  await draw(page);
  await page.getByText("Draft", { exact: true }).click();
  await page.getByText("The students you select can see this draft.").waitFor();
  await page.getByRole("button", { name: "Save Draft" }).click();
  await page.getByText("You must select at least one student name.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("button", { name: "Back" }).click();
  // At another place than the first stroke, so that both can be told apart as objects when they
  // are counted at the end.
  await draw(page, 200, 400);
  await pressDone(page);
  // The group ticks its students together, and without Amara three are left, as counted below.
  await page.getByLabel("Garden team").check();
  await page.getByLabel("Amara").uncheck();
  await pressNext(page);
  await page.getByLabel("Science").check();
  await page.getByRole("button", { name: "Skills", exact: true }).click();
  await page.getByRole("button", { name: "Rate 3 out of 4" }).first().click();
  await pressNext(page);
  await waitForFeed(page);
  const { item_id, students, approval_status } = newestPost(kivora);
  expect(approval_status).toBe(1);
  expect(students.split(",")).toHaveLength(3);
  await page.getByText("Science").first().waitFor();
  const skills = "SELECT score FROM item_skill WHERE item_id = @item_id";
  expect(kivora.service.db.all(skills, { item_id })).toEqual([{ score: 3 }]);

  // Nobody hears that an activity has gone which it answers.
  kivora.service.db.run("UPDATE item SET in_response_to_prompt_id = 'prompt.gone' WHERE item_id = @item_id", {
    item_id,
  });
  // What was drawn before and after the way back is all there, and more can come.
  await page.goto(`/#/item/${item_id}/edit/class/${DEMO.room12}/user/${DEMO.teacher}`);
  await draw(page, 500, 100);
  // An open menu goes first.
  await page.getByTestId(":more-options-menu").click();
  await page.getByTestId(":show-link-adder").waitFor();
  // Three steps back do three things: the first closes the menu, the second asks about the
  // changes, the third takes the question away. The editor stays open throughout, so `pressDone`
  // still works.
  await page.goBack();
  await page.getByTestId(":show-link-adder").waitFor({ state: "detached" });
  await page.goBack();
  const question = page.getByText("Delete unsaved changes?");
  await question.waitFor();
  // Once more closes the question, and nothing else.
  await page.goBack();
  await question.waitFor({ state: "detached" });
  await pressDone(page);
  await waitForFeed(page);
  const { canvas } = kivora.service.db.get<{ canvas: string }>(
    "SELECT canvas FROM item_page WHERE item_id = @item_id",
    { item_id },
  )!;
  const { objects } = JSON.parse(canvas) as { objects: { kivoraImplicitBounds?: boolean }[] };
  // One object for each call of `draw`: two before the post was first saved and one after. Objects
  // marked with `kivoraImplicitBounds` were not drawn by the test and do not count.
  expect(objects.filter(({ kivoraImplicitBounds }) => !kivoraImplicitBounds)).toHaveLength(3);
});

test("a teacher hears when their only student leaves the class, or a folder goes, before the post is there", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const leave = (leave_date: number | null) =>
    db.change("class_member", { class_id: DEMO.room12, person_id: "person.dylan", leave_date });
  // Registered before the student leaves, so the membership is restored even if the test fails
  // halfway.
  onTestFinished(() => leave(null));
  db.put("class_tag", {
    tag_id: "tag.rain",
    class_id: DEMO.room12,
    tag_name: "Rainy days",
    tag_color: "#000",
    create_date: 1,
  });
  const page = await comeAs(kivora, "teacher");
  await beginPost(page, DEMO.room12, "note");
  await page.getByRole("textbox", { name: "Type a Note" }).fill("Dylan has found a snail.");
  await pressNext(page);
  await pressNext(page);
  await page.getByLabel("Dylan").check();
  await pressNext(page);
  await page.getByLabel("Rainy days").check();
  // Both go after they were ticked and before the post is sent, so the page still offers choices
  // that the service no longer has.
  leave(1);
  db.remove("class_tag", { tag_id: "tag.rain" });
  await pressNext(page);
  await page.getByText("Nobody You Chose Is in This Class Any More").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByLabel("Dylan").waitFor({ state: "detached" });
  await page.getByLabel("Hana").check();
  await pressNext(page);
  // Makes sure that the next press belongs to the folders and not to the list of students once
  // more.
  await page.getByRole("heading", { name: "Select Folders" }).waitFor();
  await pressNext(page);
  await waitForFeed(page);
  // A missing folder does not hold the post up as a missing student does: it is made, and the
  // notice comes afterwards.
  await page.getByText("Somebody has deleted a folder that you chose for this post.").waitFor();
  expect(newestPost(kivora)).toMatchObject({ text: "Dylan has found a snail.", students: "person.hana" });
});

test("a note that was to be a draft can still be handed in", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  await beginPost(page, DEMO.room12, "note");
  await page.getByRole("textbox", { name: "Type a Note" }).fill("Bring boots on Friday.");
  await pressNext(page);
  await page.getByRole("button", { name: "Save Draft" }).click();
  await page.getByLabel("Hana").waitFor();
  // Going back gives up the draft: the same note then goes on by the ordinary way and ends with
  // status 1.
  await page.getByRole("button", { name: "Back" }).click();
  await pressNext(page);
  await page.getByLabel("Hana").check();
  // Where the next step has its own check.
  await clickTwice(page.getByRole("button", { name: "Save and go to next page" }));
  // If the second click had reached the folder step, this heading would be gone already.
  await page.getByRole("heading", { name: "Select Folders" }).waitFor();
  await pressNext(page);
  await waitForFeed(page);
  expect(newestPost(kivora)).toMatchObject({ text: "Bring boots on Friday.", approval_status: 1 });
});

test("a screenshot from the browser's extension gets its class at the end", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", "/");
  await page.goto("/#/item/new/token/shot");
  await draw(page);
  // Leaving with a drawing asks first, and "Cancel" keeps the drawing, which is posted below as
  // the one page.
  await page.goBack();
  await page.getByText("Are you sure you want to exit without saving?").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  await pressDone(page);
  await page.getByRole("dialog").getByText("Reading Club").click();
  await page.getByRole("button", { name: "Select" }).click();
  await page.getByLabel("Mateo").check();
  await pressNext(page);
  await waitForFeed(page);
  expect(newestPost(kivora)).toMatchObject({ class_id: DEMO.readingClub, num_pages: 1 });
});

test("a browser that films in no type that posts take says so before it opens the camera", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "student", `/item/new/class/${DEMO.readingClub}`);
  // Has to happen before the press. From here on "video/webm" counts as unsupported, while
  // anything that begins with "video/mp4" is supported.
  await page.evaluate(() => {
    MediaRecorder.isTypeSupported = (type) => type.startsWith("video/mp4");
  });
  await page.getByTestId(":choose-type-video").click();
  await page.getByText(/^Video Recording Not Supported on/).waitFor();
});
