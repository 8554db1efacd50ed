/*
 * Follows a class list from its first names to the children who sign in with it, often with a
 * teacher's page and a child's device open against the same service. Students are typed, pasted,
 * found in the school's directory, or put in by the service's own functions where a journey only
 * needs them there. Some journeys hold back, lose or fail a reply by `page.route`, to reach
 * moments that a quick reply would hide. Changes reach the list behind or another device with a
 * delay, so checks on them wait or poll.
 */
import type { Page, Route } from "playwright-core";
import { signOutDevices } from "../service/classes/settings/sign_out_students";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { addStudents, createSampleClass } from "../service/people/membership";
import { Deferred } from "../src/core/utils/deferred";
import { expectAccessible } from "./accessibility";
import { confirm, findPost, openAs } from "./journal_page";
import { expect, PHONE, test } from "./kivora";
import { waitForSignInPage, whoIsSignedIn } from "./sign_in";

const CLASS_LIST = "/teacher_settings/manage_students";

/** The dialog in front. */
const front = (page: Page) => page.getByRole("dialog").last();

/**
 * Does not wait for what comes next, because that differs: a class code leads to the list of
 * names, a child's own code for home straight to the journal.
 */
async function typeCode(child: Page, code: string): Promise<void> {
  await child.getByPlaceholder("TEXT CODE").fill(code);
  await child.keyboard.press("Enter");
}

test("a new teacher writes down the class, and a child picks a name from it", async ({ kivora }) => {
  const page = await openAs(kivora, "newteacher", "/");
  await page.getByRole("button", { name: "Create your first class!" }).click();
  await page.getByLabel("Name your class").fill("Owls");
  // What these buttons open depends on the class, which is still on its way.
  const isPressed = new Deferred();
  // Set before the class is made, so that the first request for it is already held.
  await page.route("**/api/class/info_v2?*", async (route) => {
    await isPressed.promise;
    await route.continue();
  });
  await page.getByRole("button", { name: "2nd" }).press("Enter");
  // Both clicks fall while the reply about the class is held. They may open one dialog between
  // them, which the count below checks.
  await page.getByTestId(":add-students-button").dblclick();
  isPressed.resolve();
  await page.getByRole("button", { name: "No", exact: true }).click();
  await expect.poll(() => page.getByRole("dialog").count()).toBe(1);
  await page.getByRole("button", { name: "1:1 Devices" }).click();
  // The keys go to whatever has the focus, so the first row must have it, and Enter must move it
  // to the next. The spare spaces around and inside the second name have to vanish.
  for (const name of ["Ada Okafor", "  Bram   Jansen "]) {
    await page.keyboard.type(name);
    await page.keyboard.press("Enter");
  }
  // A table of others, pasted into the next row and once more above them, leaves them.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  const list = page.getByLabel("Enter or paste student names");
  for (const table of ["Name\tClass\nCleo Ito\tOwls\n", "Last Name,First Name\nNg,Eva\n"]) {
    await page.evaluate((text) => navigator.clipboard.writeText(text), table);
    await page.keyboard.press("ControlOrMeta+V");
    await list.waitFor();
  }
  // Both heading rows are dropped, and so is the class beside Cleo, who lands below Bram. The
  // second table goes in at the top, and its `Ng,Eva` keeps the last name first, as `Ng, Eva`.
  expect(await list.inputValue()).toBe("Ng, Eva\nAda Okafor\nBram Jansen\nCleo Ito");
  // Answers the question by staying, so the next step finds the same dialog with its names. It
  // fails if no question comes.
  const stay = async () => {
    await page.getByText("Leave without saving?").waitFor();
    await page.getByRole("button", { name: "Cancel" }).click();
  };
  await page.getByRole("button", { name: "Back" }).click();
  await stay();
  await page.getByRole("button", { name: "Save" }).click();
  await list.waitFor({ state: "detached" });
  // They look as if they were in the class.
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByText("do your students share devices").waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByRole("button", { name: "Exit" }).click();
  await stay();
  await page.getByRole("button", { name: "No", exact: true }).click();
  await page.getByRole("button", { name: "1:1 Devices" }).click();
  // Four names and one more row to type in: going back and returning has lost none.
  expect(await page.getByLabel("Student name").count()).toBe(5);
  await page.getByRole("button", { name: "Save" }).dblclick();
  const code = page.getByLabel("Copy Class Text Code");
  await code.waitFor();
  await expectAccessible(page);

  const child = await kivora.open("/#/student/login", PHONE);
  // The code stands in the only span below the button's parent. With a second span there,
  // Playwright would refuse to choose and the test would fail.
  await typeCode(child, (await code.locator("..").locator("span").textContent())!);
  await child.getByText("Bram Jansen", { exact: true }).click();
  await child.getByRole("button", { name: "Sign In" }).click();
  await expect.poll(() => whoIsSignedIn(child)).toBe("Bram Jansen");
});

test("a teacher adds, renames and removes students, and the list behind follows", async ({ kivora }) => {
  createSampleClass(kivora.service, DEMO.newTeacher);
  const page = await openAs(kivora, "newteacher", "/");
  await page.waitForURL("**/#/class/*");
  // The address ends in `#/class/` and the id, so its last part is the id. Before the wait above
  // it could still be the start page.
  const classId = page.url().split("/").at(-1)!;
  await page.goto(`/#${CLASS_LIST}/${classId}`);
  const panel = page.getByRole("navigation", { name: "Class" });
  // The service does its work and only the reply is lost: the student is in the class, but the
  // page takes it for a failure.
  const loseReply = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  await page.route("**/api/class/add_student_v2*", loseReply, { times: 1 });
  await page.getByPlaceholder("Add a student").fill("Zoe New");
  await page.keyboard.press("Enter");
  // Enter again, as somebody would who saw nothing happen. Zoe may be listed only once, since
  // waiting for a text that is there twice fails.
  await page.keyboard.press("Enter");
  await front(page).getByText("Zoe New").waitFor();
  // Most paste a list where the names go one by one.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await page.evaluate(() =>
    navigator.clipboard.writeText("Chiara Rossi\n\n  Lee, Dan \r\nNew, Zoe\nEma Sato"),
  );
  await page.getByPlaceholder("Add a student").press("ControlOrMeta+V");
  await page.getByRole("button", { name: "Save" }).click();
  // Four names were pasted and the empty line does not count. `New, Zoe` is read as Zoe New, who
  // is in the class already, which leaves three. `Lee, Dan` becomes Dan Lee.
  await page.getByText("Add 3 students to your class?").waitFor();
  await confirm(page);
  const fail = (route: Route) => route.fulfill({ status: 500 });
  // Fails a single time, so that "Try Again" gets the real answer.
  await page.route("**/api/person/student/info_v2*", fail, { times: 1 });
  await front(page).getByText("Dan Lee").click();
  // Without an answer nobody knows whether they have a family.
  await page.getByRole("button", { name: "Try Again" }).click();
  await page.getByText("Display Name").click();
  await page.getByPlaceholder("Enter Student Name").fill("Daniel");
  // Escape closes the field but keeps what was typed, as the next line shows.
  await page.keyboard.press("Escape");
  await front(page).getByText("Daniel").first().waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await front(page).getByText("Ema Sato").click();
  await page.getByText("First Name").click();
  await page.getByPlaceholder("Enter Student First Name").fill("Emma");
  await page.keyboard.press("Enter");
  // Only the first name was typed. The display name follows it, from Ema Sato to Emma Sato.
  await page.getByRole("button", { name: "Display Name Emma Sato" }).waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  const { db } = kivora.service;
  const zoe = db.get<{ person_id: string }>("SELECT person_id FROM person WHERE display_name = 'Zoe New'")!;
  // Written straight to the database before her page is opened. Without a photo there would be no
  // question about deleting it.
  db.change("person", { ...zoe, photo: "zoe.png", email: "zoe@kivora.test" });
  await front(page).getByText("Zoe New").click();
  // The arrow saves what is typed elsewhere, but nobody's password.
  await page.getByRole("button", { name: "Change Student Password" }).click();
  for (const field of await front(page).locator("input[type=password]").all()) await field.fill("kites-fly");
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByText("Leave without saving?").waitFor();
  await page.getByRole("button", { name: "Leave" }).click();
  // Any icon takes the place of the child's own photo, which is deleted then.
  await page.getByRole("button", { name: /^Icon/ }).click();
  // `force` leaves out Playwright's checks that the radio button itself can be seen and hit.
  await page.getByRole("radio").first().click({ force: true });
  await page.getByText("The photo of Zoe New will be deleted.").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  // After "Cancel" the choice must be back on the photo, not on the icon that was clicked.
  await page.getByRole("radio", { name: "Custom Profile Icon", checked: true }).waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByRole("button", { name: "Remove student from class" }).click();
  await page.getByRole("button", { name: "Remove Student", exact: true }).click();
  await front(page).getByText("Zoe New").waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Exit" }).click();
  // The panel was there before the changes and no page is loaded in between, so it has to take
  // over the new names and the removal by itself.
  await panel.getByText("Daniel").waitFor();
  await panel.getByText("Emma Sato").waitFor();
  await expect.poll(() => panel.getByText("Zoe New").count()).toBe(0);

  // They may read the account of a student of a school, and are offered no change.
  addStudents(kivora.service, classId, [DEMO.student]);
  await page.goto(`/#${CLASS_LIST}/${classId}`);
  await front(page).getByText("Mateo").click();
  await front(page).getByText("The school of this student").waitFor();
  // Counted once, so the sentence above must be there first: a page that is still loading has no
  // buttons either.
  expect(await front(page).getByRole("listitem").getByRole("button").count()).toBe(0);
  await expectAccessible(page);
  await page.getByRole("button", { name: "Back" }).click();
  await front(page).getByText("Daniel").click();
  // Daniel was added by this teacher, and his page does offer the change. So the zero above is due
  // to the school's account, not to a page without buttons.
  await front(page).getByRole("button", { name: "Display Name" }).waitFor();
});

test("a teacher finds students of the school, and adds one whom it lacks, on a phone", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `${CLASS_LIST}/${DEMO.room12}`, PHONE);
  await page.getByRole("button", { name: "Add Students" }).click();
  await page.getByPlaceholder("Search for students").fill("lotte");
  await page.keyboard.press("Enter");
  await page.getByText('1 student found for "lotte"').waitFor();
  // Also where a page is enlarged by much.
  await page.setViewportSize({ width: 320, height: 256 });
  // The click needs a button that can be scrolled to and that nothing covers, in the 320 by 256
  // pixels that 1280 by 1024 leaves at four times the size.
  await page.getByRole("button", { name: "Add to Class" }).click();
  await page.setViewportSize(PHONE.viewport!);
  await page.getByRole("button", { name: "Create a New Student" }).click();
  await page.getByLabel("Student First Name*").fill("Mary Ann");
  // The browser's own way back has to ask as well. After "Cancel" the first name must still be
  // there, because only the last name is typed then and the list later shows Mary Ann Adler.
  await page.goBack();
  await page.getByText("Leave without saving?").waitFor();
  await page.getByTestId(":alert-cancel-button").click();
  await page.getByLabel("Student Last Name*").fill("Adler");
  await page.getByLabel("Student ID*").fill("7788");
  await page.getByText("Class Code", { exact: true }).click();
  await page.getByTestId(":submit-create-new-student").click();
  await page.getByTestId(":add-to-school-directory-class-btn").click();
  await expectAccessible(page);
  // Lotte from the directory and Mary Ann, who is new. The second click must not add them again or
  // spoil the message.
  await page.getByRole("button", { name: "Add 2 Students to Class" }).dblclick();
  await page.getByText("You successfully added 2 students to Room 12.").waitFor();
  await confirm(page);
  await front(page).getByText("Mary Ann Adler").waitFor();
  await front(page).getByText("Lotte Lindqvist").waitFor();
});

test("a teacher groups students, and narrows the journal to the group", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await page.getByRole("button", { name: "Class Settings" }).click();
  await page.getByTestId(":manage-student-groups").click();
  await page.getByPlaceholder("Add a student group").fill("Readers");
  await page.keyboard.press("Enter");
  await page.getByRole("checkbox", { name: "Felix" }).check();
  await page.getByRole("button", { name: "Save" }).click();
  await front(page).getByText("Readers").waitFor();
  // Twice the same, for two layers: `last` takes the upper one, and once that is closed, the one
  // below.
  await page.getByRole("button", { name: "Exit" }).last().click();
  await page.getByRole("button", { name: "Exit" }).last().click();
  await page.getByRole("navigation", { name: "Class" }).getByText("Readers").click();
  // A post that stays is awaited first, since a journal that is still empty would lack the other
  // post too.
  await findPost(page, "First we put the bean").waitFor();
  await expect.poll(() => findPost(page, "Na segunda-feira").count()).toBe(0);
});

test("a child at home is signed out when the teacher resets the codes", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/home-learning/${DEMO.room12}`);
  // Listening starts together with the click, so the request cannot slip by. The whole device is
  // watched, because the sheet may be asked for outside this page.
  const [sheet] = await Promise.all([
    page.context().waitForEvent("request", (request) => request.url().includes("format=csv")),
    page.getByTestId(":home-learning-codes-class-csv-button").click(),
  ]);
  // The sheet is fetched a second time to read its text. `page.request` shares the cookies of the
  // page, so the teacher is signed in there too.
  const codes = await (await page.request.get(sheet.url())).text();
  const child = await kivora.open("/#/student/login", PHONE);
  // The dot stops at the end of a line, so the match stays in Felix's row, and the greedy `.*`
  // runs on to the last comma with a code behind it: `Felix,a,b,XY12` gives `XY12`.
  await typeCode(child, /Felix,.*,(\w+)/.exec(codes)![1]!);
  await child.getByRole("article").first().waitFor();
  await expect.poll(() => whoIsSignedIn(child)).toBe("Felix Marchetti");

  // In a low window that button is reached with the wheel.
  await page.setViewportSize({ width: 911, height: 433 });
  // The wheel turns what lies under the mouse, so the mouse goes over the page first.
  await page.mouse.move(450, 300);
  await page.mouse.wheel(0, 400);
  // `wheel` does not wait until the page has moved.
  await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0);
  await page.getByTestId(":home-learning-codes-class-invalidate-button").click();
  await page.getByRole("button", { name: "Reset All Codes" }).click();
  const isSignedIn = "SELECT 1 FROM session WHERE person_id = 'person.felix'";
  // The child's page is loaded anew only when the session is gone. Sooner, it could still find
  // itself signed in.
  await expect.poll(() => kivora.service.db.has(isSignedIn)).toBe(false);
  await child.reload();
  await waitForSignInPage(child);
});

test("who removes a parent reads what the child's code for home still opens, and resets it where it says", async ({
  kivora,
}) => {
  const page = await openAs(kivora, "teacher", `${CLASS_LIST}/${DEMO.room12}`, PHONE);
  await front(page).getByText("Felix Marchetti").click();
  await front(page).getByText("Family Members").click();
  await page
    .getByRole("button", { name: /^Remove from class/ })
    .first()
    .click();
  const question = page.getByRole("alertdialog");
  await question.getByText("it still opens the journal").waitFor();
  await question.getByRole("button", { name: "Remove Family Member" }).click();
  await page.getByRole("button", { name: "Back" }).click();
  // The other half of the promise: the place that the question named must really offer the reset.
  // The journey ends at that offer, so the code stays as it is.
  await front(page).getByText("Home Learning Student Code").click();
  await front(page).getByText("Need to reset Felix Marchetti's Home Learning Code?").waitFor();
});

test("a child who has just been added joins the open list of names, and moves none of them", async ({
  kivora,
}) => {
  // With a clock of its own, the device can let time pass without the test waiting for it.
  const tablet = { viewport: { width: 820, height: 1180 }, hasOwnClock: true };
  const child = await kivora.open("/#/student/login", tablet);
  await typeCode(child, DEMO_CODES.room12);
  const names = child.getByRole("dialog", { name: "Click Your Name" });
  const felix = names.getByRole("button", { name: "Felix Marchetti" });
  await felix.focus();
  // Measured before the newcomer arrives, to compare with afterwards.
  const before = await felix.boundingBox();

  addStudents(kivora.service, DEMO.room12, ["person.yusuf"]);
  // Twenty seconds pass at once on the child's device, in which the open list has to ask for its
  // names again.
  await child.clock.fastForward("00:20");
  await expect.poll(() => names.getByRole("listitem").last().textContent()).toContain("Yusuf Demir");
  // Yusuf comes last, so Felix's button keeps its place and size. Otherwise a child about to tap a
  // name could hit another.
  expect(await felix.boundingBox()).toEqual(before);
  // Compares the element itself: a button built anew for the same name would have lost the focus.
  expect(await felix.evaluate((button) => button === document.activeElement)).toBe(true);
  await names.getByText("Yusuf Demir").click();
  await child.getByRole("button", { name: "Sign In" }).click();
  await expect.poll(() => whoIsSignedIn(child)).toBe("Yusuf Demir");

  // The teacher signs out all devices. The way back leads there, and nobody knows yet that it is he.
  await child.getByRole("region", { name: "Activity Feed" }).waitFor();
  signOutDevices(kivora.service, DEMO.room12);
  await child.reload();
  await child.getByText("I'm a Student").click();
  await typeCode(child, DEMO_CODES.room12);
  // The locator from before the reload still serves, as it looks for the dialog in the page that
  // is there now.
  await names.getByText("Yusuf Demir").click();
  await child.getByRole("button", { name: "Sign In" }).click();
  await expect.poll(() => whoIsSignedIn(child)).toBe("Yusuf Demir");
});
