/*
 * Follows people through the real application, with its service behind it: by menu, address, back
 * button and scanned code, and through lost connections and sign-out. The tests move by the part
 * of the address behind "#" and mostly wait for it, because it tells which screen is open. Where a
 * case needs other data, the test writes it into the service's database and looks at what the page
 * makes of it. Some requests are held back or broken off on purpose, to bring about an order of
 * events that a quick line would hide.
 */
import type { Page, Route } from "playwright-core";
import { classCode } from "../service/people/class_codes";
import { DEMO } from "../service/people/demo";
import { expectAccessible } from "./accessibility";
import { holdUp, refuseCamera } from "./camera";
import { expect, PHONE, test, type Kivora } from "./kivora";
import { storedPost } from "./journal_page";
import { pass } from "./post_page";
import { comeAs, openAs, waitForSignInPage } from "./sign_in";

const DESKTOP = { width: 1280, height: 800 };

/** The address behind "#", once it is this one. */
const arriveAt = (page: Page, path: string) =>
  page.waitForFunction((expected) => decodeURIComponent(location.hash) === `#${expected}`, path);

/**
 * It opens the bare address, so the application itself has to choose the home screen of the
 * person.
 */
const start = (kivora: Kivora, name: string): Promise<Page> =>
  openAs(kivora, name, "/", { viewport: DESKTOP });

const openMenu = (page: Page) => page.getByTestId(":webapp-nav-summary").click();
const menu = (page: Page) => page.getByRole("dialog", { name: /Account Settings/ });

/** `from` is a screen of theirs, and `entry` of the menu leads from there to `to`. */
const JOURNEYS = [
  {
    who: "teacher",
    home: "/class/class.room-12",
    from: "/class_notifications/class.room-12",
    entry: "Reading Club",
    to: "/class/class.reading-club",
  },
  {
    who: "student",
    home: "/activities/class/class.reading-club/display/pending",
    from: "/class_notifications/class.reading-club",
    entry: "Past Work",
    to: "/org/student/archived_work/person.mateo",
  },
  { who: "family", home: "/family/feed", from: "/family/journals", entry: "Add Child's Journal", to: null },
  {
    who: "schooladmin",
    home: "/org/org.willowbrook-primary",
    from: "/org/org.willowbrook-primary/unknown_students",
    entry: "Willowbrook Primary",
    to: "/org/org.willowbrook-primary",
  },
];

// Both rounds of a journey happen in one page. The second can begin at home because the first has
// gone back there step by step.
for (const { who, home, from, entry, to } of JOURNEYS) {
  test(`${who} finds the way by menu, address and back button`, async ({ kivora }) => {
    const page = await start(kivora, who);
    // In a wide window, and on a phone.
    for (const viewport of [DESKTOP, PHONE.viewport!]) {
      await page.setViewportSize(viewport);
      await arriveAt(page, home);
      await page.evaluate((path) => (location.hash = path), from);
      await arriveAt(page, from);

      await openMenu(page);
      await expectAccessible(page);
      await menu(page).getByRole("button", { name: entry }).click();
      // The menu is a dialog, too. It has to be gone before the next lines, which look for a
      // dialog of any name.
      await menu(page).waitFor({ state: "detached" });
      // An entry without an address of its own opens a dialog above the screen, and the address
      // stays as it was.
      if (to) await arriveAt(page, to);
      else await page.getByRole("dialog").waitFor();
      // From a screen it leads back; a dialog it closes.
      await page.goBack();
      await arriveAt(page, from);
      // After a dialog the address was right all along, so only its disappearance shows that the
      // back button has worked.
      await page.getByRole("dialog").waitFor({ state: "detached" });
      await page.goBack();
      await arriveAt(page, home);
    }
    // A page that is loaded again has nothing but its address to go by, and must come to the same
    // screen.
    await page.reload();
    await page.getByTestId(":webapp-nav-summary").waitFor();
    await arriveAt(page, home);
  });
}

test("the browser's tab tells the open screen, the plus begins an announcement, and a lost line is told once", async ({
  kivora,
}) => {
  const page = await start(kivora, "teacher");
  // Unread messages are counted in front of it.
  const isCalled = (title: string) => page.waitForFunction((text) => document.title.endsWith(text), title);
  await isCalled("Room 12 Journal - Kivora");
  await page.evaluate(() => (location.hash = "/login?addAccount"));
  await isCalled("Select Sign In Role - Kivora");
  // What the last screen leaves behind it doesn't change that.
  await pass(page, 300);
  await isCalled("Select Sign In Role - Kivora");
  await page.goBack();
  await isCalled("Room 12 Journal - Kivora");

  // Who wants to write an announcement finds it ready to be written.
  await page.getByTestId(":plus-button").click();
  await page.getByTestId("kv-plus-button__send_announcement-x-large").click();
  await page.waitForURL("**/c/conv.draftAnnouncement");
  await page.getByTestId(":msg-recipient-input").waitFor();
  await page.goBack();
  await arriveAt(page, "/class/class.room-12");

  // A screen that is opened without a connection is complete when that is back.
  await page.waitForLoadState("networkidle");
  await page.context().setOffline(true);
  await page.evaluate(() => (location.hash = "/class/class.reading-club"));
  const alert = page.getByRole("alertdialog");
  await alert.getByText("Please make sure you are connected").waitFor();
  // The button belongs to the screen behind the alert, so it only has to be in the document.
  await page.getByRole("button", { name: "Try Again" }).waitFor({ state: "attached" });
  // A screen may ask for several things at once, and each request fails without a connection;
  // still there is one alert and one notice.
  await expect.poll(() => alert.count()).toBe(1);
  const told = page.getByText("No Internet Connection");
  await expect.poll(() => told.count()).toBe(1);
  await page.getByRole("button", { name: "OK" }).click();
  await alert.waitFor({ state: "detached" });
  // It stays in sight as long as it is true.
  await expect.poll(() => told.count()).toBe(1);

  await page.context().setOffline(false);
  await told.waitFor({ state: "detached" });
  // Nobody presses "Try Again" here: the posts, the names and the title have to come by themselves
  // once the line is back.
  await page.getByText("In my book a plant can talk.").waitFor();
  await page
    .getByRole("button", { name: /Mateo Herrera/ })
    .first()
    .waitFor();
  await page.getByRole("heading", { name: "Reading Club" }).first().waitFor();
  expect(await page.getByText("Please make sure you are connected").count()).toBe(0);
});

test("a teacher without classes is told how to begin, also without a connection, and goes on once it is back", async ({
  kivora,
}) => {
  const page = await start(kivora, "newteacher");
  await arriveAt(page, "/empty_user");
  await page.getByRole("button", { name: "Create your first class!" }).waitFor();
  await expectAccessible(page);
  // The bare address leads to the same place as long as there is no class to show.
  await page.evaluate(() => (location.hash = "/"));
  await arriveAt(page, "/empty_user");

  // The scripts of all screens come while one looks at the first.
  const hasScript = () =>
    performance.getEntriesByType("resource").some(({ name }) => name.includes("/activities-"));
  // The line is cut only after the script of the activities is there. Otherwise the code of the
  // screen would be missing, and not just its content.
  await page.waitForFunction(hasScript);
  await page.waitForLoadState("networkidle");
  await page.context().setOffline(true);
  await page.getByRole("button", { name: "Visit Activity Library" }).click();
  await page.getByText("Could not connect to Kivora").waitFor();

  await page.context().setOffline(false);
  // Somebody has given them a class meanwhile.
  kivora.service.db.put("class_member", {
    class_id: DEMO.room3,
    person_id: DEMO.newTeacher,
    role: "teacher",
    join_date: 0,
  });
  await page.getByText("Could not connect to Kivora").waitFor({ state: "detached" });
  // Moving within the history has to be enough for the page to find the new class; it isn't loaded
  // again.
  await page.goBack();
  await page.goForward();
  await arriveAt(page, "/class/class.room-3");
  // The class is taken away again, so that this teacher is once more without one in the database.
  kivora.service.db.run("DELETE FROM class_member WHERE person_id = @id", { id: DEMO.newTeacher });
});

test("a teacher comes into a class that they have just been given, and hears that last year's is archived", async ({
  kivora,
}) => {
  const page = await start(kivora, "teacher");
  await page.getByRole("heading", { name: "Room 12" }).first().waitFor();
  const { db } = kivora.service;
  const give = (class_id: string) =>
    db.put("class_member", { class_id, person_id: DEMO.teacher, role: "teacher", join_date: 0 });
  // The page has already loaded by now, so this class is new to what it knows of the teacher.
  give(DEMO.harbour);
  // On a slow line they open the menu meanwhile, which asks for their classes, too.
  const questions: Route[] = [];
  const account = "**/api/auth/auth_or_class_user_info?*";
  // Each question is kept in the list and stays unanswered until the test lets it go on. That
  // makes it certain that the second is asked while the first is still open.
  await page.route(account, (route) => void questions.push(route));
  await page.evaluate((id) => (location.hash = `/class/${id}`), DEMO.harbour);
  await expect.poll(() => questions.length).toBe(1);
  await openMenu(page);
  await expect.poll(() => questions.length).toBe(2);
  // Only the first question is let through, and the other stays held. The class has to open with
  // this one answer.
  await questions[0]!.continue();
  await page.getByRole("heading", { name: "5B Harbour Lane" }).first().waitFor();
  await page.unroute(account);
  await menu(page).getByRole("button", { name: "Schoolwide Portfolios" }).waitFor();
  await page.goBack();
  // Another class is given while the page is open, and opening the menu again must be enough to
  // bring it in.
  give(DEMO.room3);
  await openMenu(page);
  // Below all that somebody may be about to press.
  await menu(page).getByRole("listitem").last().getByRole("button", { name: "Room 3" }).waitFor();
  await page.goBack();

  await page.evaluate((id) => (location.hash = `/activities/class/${id}`), DEMO.archived);
  const archived = page.getByRole("alertdialog", { name: "Class Archived" });
  await archived.getByRole("button", { name: "OK" }).click();
  // Whoever looks at what was done there hears it once.
  await page.getByRole("button", { name: "Scheduled" }).click();
  await arriveAt(page, `/activities/class/${DEMO.archived}/display/scheduled`);
  // The click is itself the check: a second alert would cover the button, and Playwright would
  // wait in vain for it to be free.
  await page.getByRole("button", { name: "Calendar" }).click();
});

const BEGINNERS = [
  { role: "student", step: "Enter Student Code" },
  { role: "org_admin", step: "Contact Support" },
  { role: "parent", step: "+ Add Student’s Journal" },
] as const;

// Each of these people is written into the database with a role and nothing else: no class, no
// school and no child. That is what makes the application show a first step instead of a home
// screen.
for (const { role, step } of BEGINNERS) {
  test(`a new ${role} is told what comes next`, async ({ kivora }) => {
    const { db } = kivora.service;
    const person_id = `person.new_${role}`;
    db.put("person", {
      person_id,
      email: `new_${role}@kivora.test`,
      email_verified: true,
      first_name: "Nia",
      last_name: "Ames",
      display_name: "Nia Ames",
      photo: "sun",
      create_date: 1,
    });
    db.put("person_role", { person_id, role });
    const page = await openAs(kivora, `new_${role}`, "/", PHONE);
    await page.getByRole("heading", { level: 1 }).waitFor();
    await page.getByRole("main").getByRole("button", { name: step }).waitFor();
    // The picture may come after the text, so it is polled, and there has to be exactly one.
    await expect.poll(() => page.getByRole("main").locator("img").count()).toBe(1);
    await expectAccessible(page);
  });
}

test("the arrow of a screen with which a tab begins leads home, and else back to where one was", async ({
  kivora,
}) => {
  const CREATE = "/#/activities/library/create/class";
  const EDIT = "/#/activities/prompt.room-12-leaf/edit";
  const goBack = (screen: Page) => screen.getByRole("button", { name: "Back", exact: true }).click();
  // openAs takes the path without "/#", which the slice cuts off:
  // "/#/activities/library/create/class" becomes "/activities/library/create/class". Links and
  // goto further down use the whole address.
  const page = await openAs(kivora, "teacher", CREATE.slice(2));
  await goBack(page);
  await arriveAt(page, "/activities/library?community");

  const opened = page.waitForEvent("popup");
  // The new tab has a history of its own that begins with this screen, although another tab of the
  // application opened it. The arrow can't go back there, so it leads home.
  await page.evaluate((address) => void window.open(address), EDIT);
  const tab = await opened;
  await goBack(tab);
  await arriveAt(tab, "/class/class.room-12");

  // Only the part behind "#" changes here, so the page isn't loaded again. The reload further down
  // then clears what its scripts kept in memory, and the arrow must still know that the library
  // came before.
  await page.goto(EDIT);
  await page.getByRole("button", { name: "Back", exact: true }).waitFor();
  await page.reload();
  await goBack(page);
  await arriveAt(page, "/activities/library?community");

  // This page has another origin than the application, so going back from the application means
  // leaving it.
  const elsewhere = `${kivora.service.filesOrigin}/outside/lms/`;
  await page.goto(elsewhere);
  // Some sites tell nobody where people come from.
  for (const rel of ["", "noreferrer"]) {
    // A real link is pressed inside the foreign page, because only then does the browser treat
    // that page as the place one comes from.
    await page.evaluate(
      (address) => {
        const link = Object.assign(document.createElement("a"), address);
        document.body.append(link);
        link.click();
      },
      { href: kivora.url + CREATE, rel },
    );
    await goBack(page);
    await page.waitForURL(elsewhere);
  }
});

test("a menu that doesn't come says so, and is there the next time", async ({ kivora }) => {
  // The person is signed in without opening the application, which leaves time to block the script
  // of the menu before the first load.
  const page = await comeAs(kivora, "teacher", { viewport: DESKTOP });
  await page.route(/\/assets\/frame/, (route) => route.abort());
  await page.goto("/");
  // The button for the menu is there without that script; what is behind it has to be loaded, and
  // fails.
  await openMenu(page);
  await page.getByText("Sorry, something went wrong.").waitFor();
  await page.getByTestId(":alert-confirm-button").click();
  await page.unroute(/\/assets\/frame/);
  // The page remembers a failure for a moment.
  await pass(page, 1000);
  await openMenu(page);
  await menu(page).getByRole("button", { name: "Room 12" }).waitFor();
});

test("signing out ends the session, whatever is still on its way", async ({ kivora }) => {
  const page = await comeAs(kivora, "newteacher");
  let letGo = () => {};
  // The function given to the promise runs at once, so letGo already holds the real resolver when
  // the route below needs it.
  const isFree = new Promise<void>((done) => (letGo = done));
  const isAsked = page.waitForRequest("**/get_dashboard_info_v3*");
  await page.route("**/get_dashboard_info_v3*", async (route) => {
    // The answer is fetched while the session is still good, and handed over only after the
    // sign-out. So the page receives good data for somebody who has left.
    const response = await route.fetch();
    await isFree;
    // The page may have dropped the request by then, and an answer to it would throw. That is no
    // failure of this test.
    await route.fulfill({ response }).catch(() => {});
  });
  await page.goto("/");
  // The token is taken from the page's own request, because it is needed again after the page has
  // forgotten it.
  const token = (await (await isAsked).headerValue("authorization"))!;

  await page.goto("/#/logout");
  await waitForSignInPage(page);
  letGo();
  await page.waitForLoadState("networkidle");
  // The late answer has arrived by now and must bring back neither the screen nor the menu.
  await waitForSignInPage(page);
  expect(await page.getByTestId(":webapp-nav-summary").count()).toBe(0);

  // The test asks the service itself with the old token. A null id shows that the session has
  // ended there, and not just in the browser.
  const reply = await fetch(`${kivora.url}/api/auth/is_token_valid`, {
    method: "POST",
    headers: { authorization: token },
  });
  expect(await reply.json()).toMatchObject({ response: { auth_user_id: null } });
});

test("a family member allows the camera, and scans the codes of a post, a blog and a child", async ({
  kivora,
}) => {
  const page = await start(kivora, "family");
  await refuseCamera(page);
  await openMenu(page);
  await page.getByRole("button", { name: "Scan" }).click();
  await page.getByRole("button", { name: "OK", exact: true }).click();
  await page.getByText("lock icon in the browser address bar").waitFor();
  await page.goBack();

  // It opens the post also for those who see it in no other way.
  const { item_id, share_token } = storedPost(kivora, "My fish");
  await scan(page, `${kivora.url}/pages/shared_item?${new URLSearchParams({ item_id, share_token })}`);
  await page.getByRole("dialog").getByText("My fish have a song.").waitFor();
  // Each scan begins at the menu, so whatever the last one opened has to be closed first.
  await page.goBack();

  await scan(page, `${kivora.url}/blog/room-12-garden`);
  // The wait for the new tab starts before the press that opens it.
  const opened = page.waitForEvent("popup");
  await page.getByRole("button", { name: "Open Blog" }).click();
  await (await opened).getByRole("heading", { name: "Room 12’s Garden Blog" }).waitFor();

  let scans = 0;
  // Number turns true into 1, so each request to the scanner's address adds one. Counting begins
  // after the first two scans, which therefore don't matter.
  page.on("request", (request) => (scans += Number(request.url().includes("/api/qr_code/scan"))));
  await scan(page, classCode(kivora.service, "family", DEMO.room12, { person_id: "person.hana" }).code);
  await page.getByRole("heading", { name: "Connect to Hana Sato?" }).waitFor();
  // A camera sees the same code in picture after picture, but the service may be asked only once.
  // The heading is waited for first, so the answer is already there.
  expect(scans).toBe(1);
  await page.getByRole("button", { name: "Confirm" }).click();
  await arriveAt(page, "/family/journals/person.hana");
});

test("a teacher who scans the code of a blog chooses a class that is to read it", async ({ kivora }) => {
  const page = await openAs(kivora, "twoschools", `/teacher/all_students/org/${DEMO.school2}`);
  await page.getByTestId(":webapp-nav-summary").waitFor();
  // The same steps are taken twice, before and after the class has a blog, and only the setting in
  // the database differs.
  const connect = async () => {
    await scan(page, `${kivora.url}/blog/room-12-garden`);
    await page.getByRole("button", { name: "5B Harbour Lane" }).click();
    await page.getByRole("button", { name: "Select", exact: true }).click();
  };
  await connect();
  await page.getByText("This class has no blog yet").waitFor();
  await page.getByRole("button", { name: "OK", exact: true }).click();
  const { db } = kivora.service;
  // json_patch merges this one setting into those that the class has and leaves the others as they
  // are. The page isn't loaded again, so the second attempt has to notice the change by itself.
  db.run(`UPDATE class SET settings = json_patch(settings, '{"blog_enabled":true}') WHERE class_id = @id`, {
    id: DEMO.harbour,
  });
  await connect();
  await page.getByRole("button", { name: "Connect to Blog" }).click();
  await page.getByText("Your class is now connected to Room 12’s Garden Blog").waitFor();
});

async function scan(page: Page, code: string): Promise<void> {
  // The code is held up before the scanner is opened, so that it is there from the first picture
  // on.
  await holdUp(page, code);
  await openMenu(page);
  await page.getByRole("button", { name: "Scan" }).click();
}
