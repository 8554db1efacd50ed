/*
 * Holds the journeys for any engine, and the steps that they share. aDayAtSchool registers them
 * with the fixtures of journeysIn and gives the test function back, so that an engine's own file
 * can add more. Each journey opens its own browsers, but those of one file share a Kivora and its
 * database, so what one posts is there for the next, unless a retry begins anew. Functions given
 * to run reach the page as text, and can use only their arguments, the page and what they declare
 * themselves.
 */
import { PDFDocument } from "pdf-lib";
import sharp from "sharp";
import { expect } from "vitest";
import { DEMO, DEMO_PASSWORD } from "../../service/people/demo";
import { readUnfinishedWork } from "../post_page";
import { journeysIn, type Engine, type OpenPage } from "./journeys";
import type { BrowserPage } from "./page";

const READING_CLUB = `/#/item/new/class/${DEMO.readingClub}`;

const POSTED = "Waiting for Teacher Approval";

/** While something is still on its way, Kivora says so, and one tries again. */
export async function post(page: BrowserPage): Promise<void> {
  // Either text ends the wait, but OK means that the post was not taken yet: it is pressed away,
  // and the green check is pressed again. Without an OK the work has arrived, and the loop ends.
  for (;;) {
    await page.press(":green-check");
    await page.until("the post", async () => (await page.shows("OK")) || (await page.shows(POSTED)));
    if (!(await page.shows("OK"))) return;
    await page.press("OK");
  }
}

/**
 * Ends with one photo added and nothing posted. The count of 9 shows that the page has taken the
 * photo, so callers can go on from there.
 */
export async function beginPhotos(open: OpenPage): Promise<BrowserPage> {
  const student = await open(READING_CLUB, "student");
  await student.press("Upload");
  await addPhoto(student, "orange");
  await student.see("You can add 9 more photos!");
  return student;
}

async function addPhoto(page: BrowserPage, colour: string): Promise<void> {
  // Browsers store real photos in other ways than small ones.
  const noise = { type: "gaussian", mean: 128, sigma: 30 } as const;
  const grey = sharp({ create: { width: 1200, height: 800, channels: 3, background: "grey", noise } });
  // The tint gives the noise a hue, by which isBlue can tell one photo from another.
  const content = await grey.tint(colour).png().toBuffer();
  await page.choose("Select from Computer", { name: "bean.png", type: "image/png", content });
}

/** From then on it outlives its page. */
export const waitForKept = (page: BrowserPage, content: string) =>
  page.until(`${content} to be kept`, async () =>
    (await page.run(readUnfinishedWork, "posts" as const)).includes(content),
  );

/** In the middle of the page that one draws on. */
function isBlue(): boolean {
  const page = document.querySelector<HTMLCanvasElement>(".lower-canvas")!;
  // Width and height are the canvas's own pixels, not those of the screen, so their halves meet in
  // its middle. An orange photo has more red than blue there. An empty canvas has 0 of both, and
  // doesn't count as blue either.
  const [red, , blue] = page.getContext("2d")!.getImageData(page.width / 2, page.height / 2, 1, 1).data;
  return blue! > red!;
}

/** From now on no file of this page arrives. */
function holdUploads(): void {
  const { send } = XMLHttpRequest.prototype;
  // The send of a file returns without doing anything, so its upload neither ends nor fails, while
  // other requests go through. This lasts until the document is loaded anew, which brings the
  // browser's own send back.
  XMLHttpRequest.prototype.send = function (body) {
    if (!(body instanceof Blob)) send.call(this, body);
  };
}

/** What has to hold in every browser. */
export function aDayAtSchool(engine: Engine) {
  // Where the engine's program is missing this is test.skip, and the journeys below are listed but
  // don't run.
  const test = journeysIn(engine);

  test("a student draws on graph paper, and the teacher comments and approves", async ({ open }) => {
    // No name is given, so the browser knows nobody yet and the form itself is used. The Enter
    // behind the password sends it.
    const student = await open("/#/student/login");
    await student.type("Email", "student@kivora.test");
    await student.type("Password", `${DEMO_PASSWORD}\n`);
    await student.see("Mateo Herrera");
    await student.open(READING_CLUB);
    await student.press("Drawing");
    await student.press("More Tools");
    await student.press(":show-background-picker");
    await student.press(":object-background-button-pattern-Graph Paper");
    await student.pressEscape();
    // Drawing goes by coordinates and isn't tried again as a press is, so nothing may lie over the
    // canvas when it starts.
    await student.seeNo(":object-background-button-pattern-Graph Paper");
    await student.draw([-150, -100], [0, 40], [120, -60]);
    await student.press(":highlighter-tool");
    await student.draw([-150, 0], [120, 0]);
    await post(student);

    // The post has returned, so the work is already waiting for approval when this list opens.
    const teacher = await open(`/#/class/${DEMO.readingClub}/display/unapproved`, "teacher");
    await teacher.press("Add Comment");
    await teacher.type("Enter your comment", "What straight lines!\n");
    await teacher.see("Edit");
    await teacher.press(":approve-item");
    await teacher.seeNo(":approve-item");

    await student.run(() => location.reload());
    await student.see("What straight lines!");
  });

  test("a photo and the pages of a PDF are there to draw on", async ({ open }) => {
    const student = await beginPhotos(open);
    // Leaves only once the content stands in what the device keeps, as a browser that ended
    // earlier would have nothing to come back to. Edit then takes up the unfinished work.
    const comeBack = async (content: string) => {
      await waitForKept(student, content);
      await student.restart(READING_CLUB);
      await student.press("Edit");
    };
    await comeBack("photos");
    await student.see("You can add 9 more photos!");
    await student.press("Save and go to next page");
    await student.draw([-100, 0], [100, 0]);
    await post(student);

    await student.open(READING_CLUB);
    await student.press("Upload");
    // Two pages, so that View Page 2 can show that the file was taken apart, both before the
    // restart and after it.
    const pdf = await PDFDocument.create();
    pdf.addPage().drawText("How beans grow");
    pdf.addPage();
    await student.choose("Select from Computer", {
      name: "beans.pdf",
      type: "application/pdf",
      content: await pdf.save(),
    });
    await student.see("View Page 2");
    await comeBack("application/pdf");
    await student.see("View Page 2");
    await post(student);
    await student.see("View Original");
  });

  test("photos that hadn't gone up when the browser ended are on their pages", async ({ open }) => {
    const student = await beginPhotos(open);
    // With the first photo these make four pages, of which the last is blue. Waiting for each
    // count before the next photo keeps them in this order.
    for (const [colour, left] of [
      ["orange", 8],
      ["orange", 7],
      ["blue", 6],
    ] as const) {
      await addPhoto(student, colour);
      await student.see(`You can add ${left} more photos!`);
    }
    // Has to come before the photos are saved, or they could go up before the browser ends. The
    // restart below lifts it.
    await student.run(holdUploads);
    await student.press("Save and go to next page");
    const lookAtBlue = async () => {
      // The editor has the first page's neighbours ready.
      await student.press("View Page 4");
      await student.until("the blue photo", () => student.run(isBlue));
    };
    const drawOnFirst = async (strokes: number) => {
      await student.until("the first photo", async () => !(await student.run(isBlue)));
      // The first stroke lies 50 pixels below the middle of the window and the second 100, so they
      // don't cover each other.
      await student.draw([-100, 50 * strokes], [100, 50 * strokes]);
      await student.until(`${strokes} strokes to be kept`, async () => {
        const kept = await student.run(readUnfinishedWork, "posts" as const);
        // Splitting gives one part more than there are drawings: with one stroke kept there are 2
        // parts, and 2 > 1. After the restart the second stroke needs 3 parts, so the first must
        // have survived as well.
        return kept.split('"kivoraGroupType":"drawing"').length > strokes;
      });
    };
    await lookAtBlue();
    await student.press("View Page 1");
    await drawOnFirst(1);
    await student.restart(READING_CLUB);
    await student.press("Edit");
    // They go up now, and the device needs them no more.
    await waitForKept(student, '"files":{}');
    await drawOnFirst(2);
    await lookAtBlue();
  });

  test("a message of four lines is seen whole, and arrives at once", async ({ open }) => {
    const [teacher, family] = await Promise.all([open("/c", "teacher"), open("/c", "family")]);
    await teacher.press("Rosa Marchetti");
    await family.press("Priya Raghunathan");
    await family.type(":msg-input-text", "Dear Priya,\nFelix has a cold.\nHe stays at home.\nRosa");
    // The height of the text that doesn't fit into the field. It is 0 only if the field has grown
    // with its lines.
    const hidden = () => {
      const field = document.querySelector("[data-testid=':msg-input-text']")!;
      return field.scrollHeight - field.clientHeight;
    };
    expect(await family.run(hidden)).toBe(0);
    await family.press(":msg-send-message");
    // Neither page is loaded again from here on, so each message has to reach the other browser by
    // itself.
    await teacher.see("He stays at home.");
    await teacher.type(":msg-input-text", "Get well soon!");
    await teacher.press(":msg-send-message");
    await family.see("Get well soon!");

    // The list of times goes with the choice, and uncovers the buttons below.
    await teacher.type(":msg-input-text", "Is Felix back?");
    await teacher.press(":msg-schedule-message");
    await teacher.press(":msg-schedule-modal-time");
    await teacher.press("10:30 AM");
    await teacher.press(":msg-schedule-modal-cancel");
    await teacher.seeNo(":msg-schedule-modal-cancel");
  });

  test("a teacher prints codes for home", async ({ kivora, open }) => {
    const teacher = await open(`/#/home-learning/${DEMO.room12}`, "teacher");
    const { db } = kivora.service;
    const codes = () => db.column("SELECT person_id FROM home_code");
    // There may be codes already, so the new ones are measured against this count and not against
    // 0.
    const former = codes().length;
    await teacher.press("Print Codes");
    await expect.poll(() => codes().length).toBeGreaterThan(former);
  });

  test("a film from another browser plays", async ({ kivora, open }) => {
    const [item] = kivora.service.db.column("SELECT item_id FROM item WHERE video IS NOT NULL");
    const teacher = await open(`/#/item/${item}`, "teacher");
    await teacher.until("the film to play", () =>
      teacher.run(() => {
        // The journal behind the post shows films, too.
        const film = document.querySelector<HTMLVideoElement>("dialog video, [role=dialog] video");
        // The film may not be drawn yet. A false makes until ask again, and so does a film that
        // stands still.
        if (!film) return false;
        // Browsers may refuse to play sound that nobody has pressed for, but let a muted film
        // begin.
        film.muted = true;
        // Safari's engine forgets a press from before it has found the file.
        if (film.paused && film.currentSrc) void film.play();
        // Only a film that is really decoded moves on from 0; having found its file isn't enough.
        return film.currentTime > 0;
      }),
    );
  });

  test("Back leads through an earlier visit of the same tab, and out of Kivora", async ({ open }) => {
    const teacher = await open("/", "teacher");
    // Compares the end of the address, so it doesn't matter at which origin Kivora runs.
    const waitFor = (place: string) =>
      teacher.until(place, async () => (await teacher.run(() => location.href)).endsWith(place));
    const journal = `/#/class/${DEMO.room12}`;
    await waitFor(journal);
    await teacher.press("Activities");
    await waitFor(`/#/activities/class/${DEMO.room12}`);
    await teacher.open("/");
    await waitFor(journal);
    // The tab has been at the picture, where open set the cookies, then at the journal, the
    // activities and the journal again. Three times Back gives activities, journal and picture,
    // provided that the way from "/" to the journal leaves no entry of its own.
    for (const place of [`/#/activities/class/${DEMO.room12}`, journal, "/kivora_mark.svg"]) {
      await teacher.goBack();
      await waitFor(place);
    }
  });

  test("a link to where one is leads nowhere, and Back on from there", async ({ open }) => {
    const teacher = await open(`/#/class/${DEMO.room12}/display/approved/person.felix`, "teacher");
    const waitFor = (place: RegExp) =>
      teacher.until(String(place), async () => place.test(await teacher.run(() => location.href)));
    await teacher.press("Science");
    await waitFor(/folder/);
    // If this second press left an entry, the second Back below would end at the folder again and
    // not at the student's journal.
    await teacher.press("Science");
    await teacher.run(() => (location.hash = "#/activities/library"));
    await teacher.see("Resource Library");
    await teacher.goBack();
    await waitFor(/folder/);
    await teacher.goBack();
    await waitFor(/approved\/person\.felix$/);
  });

  test("the list of a large class shows whose journal one comes back to", async ({ kivora, open }) => {
    const { db, now } = kivora.service;
    const create_date = now();
    // Forty students more, 10 to 49, make the list longer than the window. They are stored before
    // the page opens, so it has them from the start.
    for (let number = 10; number < 50; number++) {
      const person_id = `person.${number}`;
      db.put("person", { person_id, display_name: `Student ${number}`, create_date });
      db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: create_date });
    }
    const teacher = await open(`/#/class/${DEMO.room12}/display/approved/person.49`, "teacher");
    await teacher.until("the marked row to be in sight", () =>
      teacher.run(() => {
        const row = document.querySelector("nav [aria-current=true]")?.closest("li")?.getBoundingClientRect();
        // The whole row has to lie within the window. While there is no marked row this gives
        // undefined, and until asks again.
        return row && row.top > 0 && row.bottom <= innerHeight;
      }),
    );
  });

  test("larger letters of the device have room in the panel of a class, and in their lines", async ({
    open,
  }) => {
    const teacher = await open(`/#/class/${DEMO.room12}`, "teacher");
    // The broadcast goes out only once, so the page has to be there before it.
    await teacher.see("Class Journal");
    await teacher.run(() =>
      nativeBridgeMessageHandler.broadcast("updateAccessibilitySettings", { zoom: 1.5 }),
    );
    // Both are ratios, which hold at any size: a main part from 400 to 1200 gives 1/3 for the
    // panel before it, and lines of 36 pixels for letters of 24 give 1.5. parseFloat drops the
    // "px".
    const [panel, line] = await teacher.run(() => {
      const { left, right } = document.querySelector("main")!.getBoundingClientRect();
      const { lineHeight, fontSize } = getComputedStyle(document.body);
      return [left / right, parseFloat(lineHeight) / parseFloat(fontSize)];
    });
    expect(panel).toBeCloseTo(1 / 3);
    expect(line).toBe(1.5);
  });

  test("Back after signing out brings nobody's messages back", async ({ open }) => {
    const teacher = await open("/c", "teacher");
    await teacher.see("Rosa Marchetti");
    await teacher.open("/#/logout");
    await teacher.see("I'm a Teacher");
    await teacher.goBack();
    await teacher.until("the sign-in page", () => teacher.run(() => location.hash.startsWith("#/login")));
    // The address can change before the page is drawn, so the words of the sign-in page are waited
    // for as well.
    await teacher.see("I'm a Teacher");
  });

  test("a page is copied while its picture still goes up", async ({ open }) => {
    const teacher = await open("/#/activities/library/create/class", "teacher");
    await teacher.press("Add template for student responses");
    await teacher.press(":choose-type-canvas");
    await teacher.see("Learn More");
    await teacher.press("Exit");
    // Comes before the file is chosen, so that its upload can't be finished by the time the page
    // is copied.
    await teacher.run(holdUploads);
    await teacher.press(":add-photo-menu");
    const photo = sharp({ create: { width: 60, height: 40, channels: 3, background: "#e8a33d" } });
    await teacher.choose(":add-file", {
      name: "bean.png",
      type: "image/png",
      content: await photo.png().toBuffer(),
    });
    await teacher.see(":context-menu-collapsed");
    await teacher.press(":page-actions");
    await teacher.press(":page-copy-button");
    // As the upload never ends here, these words can only appear if copying doesn't wait for it.
    await teacher.see("to Paste Page");
  });

  return test;
}
