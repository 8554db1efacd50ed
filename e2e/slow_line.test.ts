/*
 * Disturbs the line between page and service in several ways and checks that the page recovers
 * without losing or doubling anything. Requests are aborted, left without a reply or answered with
 * an error by routes in the browser, or a relay between page and service is cut and mended. A
 * fault has to be in place before the step that is to meet it, so tests that need it from the
 * first load start on an empty page. What has arrived is read from the service's database.
 */
import type { Page, Route } from "playwright-core";
import { onTestFinished } from "vitest";
import { DEMO, DEMO_CODES } from "../service/people/demo";
import { choose, findPost, save, tick } from "./journal_page";
import { expect, test } from "./kivora";
import { beginPost, draw, pressDone, pressNext, waitForFeed } from "./post_page";
import { startRelay } from "./relay";
import { comeAs, openAs } from "./sign_in";

/**
 * Counts for each file from its own first request: one asked for at 0 ms and again at 1000 ms
 * fails both times, and at 3200 ms it comes through.
 */
const BREAK_MS = 3000;

test("a line that breaks while the journal loads takes no part of the page with it", async ({ kivora }) => {
  const page = await comeAs(kivora, "teacher");
  // Read before the journey starts, to know which files the markup names itself. Those are let
  // through at once.
  const begin = await (await page.request.get("/")).text();
  const firstAsked = new Map<string, number>();
  await page.route(/\/assets\/.*\.(js|css)$/, (route) => {
    const { pathname } = new URL(route.request().url());
    // Without those that the page itself names there is none.
    if (begin.includes(`="${pathname}"`)) return route.continue();
    if (!firstAsked.has(pathname)) firstAsked.set(pathname, Date.now());
    const isBroken = Date.now() - firstAsked.get(pathname)! < BREAK_MS;
    return isBroken ? route.abort("internetdisconnected") : route.continue();
  });
  await page.goto(`/#/class/${DEMO.room12}`);
  await page.getByRole("article").first().waitFor();
  await page.getByRole("button", { name: /^Messages/ }).waitFor();
  await page.getByTestId(":plus-button").waitFor();
  // Without this the test would also pass if no file had ever met the break.
  expect(firstAsked.size).toBeGreaterThan(2);
});

test("a line that breaks behind the device's own network brings all that is missing when it is back", async ({
  kivora,
}) => {
  const relay = await startRelay(kivora);
  // Runs after a failed test as well, so the relay doesn't stay open.
  onTestFinished(relay.stop);
  const page = await comeAs(kivora, "teacher", { baseURL: relay.url });
  // The line goes down at the very moment the first picture is asked for. The route works just
  // once, so later attempts depend on the relay alone.
  const cut = (route: Route) => {
    relay.cut();
    return route.abort();
  };
  await page.route("**/files/*.jpg*", cut, { times: 1 });
  await page.goto(`/#/class/${DEMO.room12}`);
  const picture = page
    .getByRole("article")
    .first()
    .getByTestId(/^:item-item_page/);
  // Gives false while the picture loads, 0 once it has failed and its real width when it is shown.
  // So waiting for 0 waits for the failure and not just for the start.
  const width = () => picture.evaluate((image: HTMLImageElement) => image.complete && image.naturalWidth);
  await expect.poll(width).toBe(0);
  relay.mend();
  await expect.poll(width).toBeGreaterThan(0);

  relay.cut();
  // Moves on within the loaded page, as a new document couldn't be fetched over the cut line.
  await page.evaluate((path) => (location.hash = path), `/class/${DEMO.readingClub}`);
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("button", { name: "Try Again" }).last().waitFor();
  // Nobody presses "Try Again": the page has to notice by itself that the line is back, and take
  // the button away.
  relay.mend();
  await page.getByText("In my book a plant can talk.").waitFor();
  await page.getByRole("button", { name: "Try Again" }).waitFor({ state: "detached" });
});

test("a tab left open over a new build says what to do, and the next screen brings it", async ({
  kivora,
}) => {
  const page = await comeAs(kivora, "teacher");
  // It has fetched nothing ahead.
  await page.addInitScript(() => (window.requestIdleCallback = () => 0));
  await page.goto(`/#/class/${DEMO.room12}`);
  await page.getByRole("article").first().waitFor();
  // As long as this holds, scripts that weren't loaded before answer 404, as if a new build had
  // replaced them.
  let isOld = true;
  await page.route("**/assets/*.js", (route) => (isOld ? route.fulfill({ status: 404 }) : route.continue()));
  await page.route(`${kivora.url}/`, async (route) => {
    // Only a real load of the page ends the old state. Other requests for this address get the
    // changed markup too, but leave isOld as it is.
    if (route.request().isNavigationRequest()) isOld = false;
    const response = await route.fetch();
    const markup = await response.text();
    // Another name for the same script.
    await route.fulfill({ response, body: markup.replaceAll('src="/assets/', 'src="/./assets/') });
  });
  // Needs a script that hasn't been fetched yet, and so runs into the 404.
  await page.getByRole("button", { name: "Class Settings" }).click();
  await page.getByText("Kivora has been updated.").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  // Only the hash differs, so this goto loads no document by itself. That isOld is false at the
  // end shows that the page loaded itself anew.
  await page.goto(`/#/class/${DEMO.room12}/progress-dashboard/skills`);
  await page.getByRole("heading", { name: "Skills" }).first().waitFor();
  expect(isOld).toBe(false);
});

test("whoever won't wait for a line that hangs goes on with their post, which arrives once", async ({
  kivora,
}) => {
  const countPosts = () =>
    kivora.service.db.count("SELECT count(*) FROM item WHERE author_id = @student", DEMO);
  const before = countPosts();
  const page = await openAs(kivora, "student", "/");
  await beginPost(page, DEMO.readingClub, "canvas");
  await draw(page);
  // The service gets the post, but its reply never reaches the page. After this one time, sending
  // works as usual.
  await page.route("**/api/item/add_zip*", (route) => void route.fetch(), { times: 1 });
  await pressDone(page);
  await page.getByRole("button", { name: "Cancel" }).click();
  await expect.poll(countPosts).toBe(before + 1);
  // The child draws on and sends again, though the first sending has already arrived. The count
  // must stay at before + 1, so the second may not become another post.
  await draw(page, 200, 400);
  await pressDone(page);
  await waitForFeed(page);
  expect(countPosts()).toBe(before + 1);
});

test("a finished post is sent on a lost line, also where the class asks for folders, and so is its new date", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  db.run(
    `UPDATE class SET settings = json_set(settings, '$.student_sign_in_mode_v2', 'class_code')
     WHERE class_id = @room12`,
    DEMO,
  );
  // Each text is used for one post only. A post stored twice would give "Science" twice and fail
  // the comparison in write.
  const foldersOf = (text: string) =>
    db.column(
      "SELECT tag_name FROM item JOIN item_tag USING (item_id) JOIN class_tag USING (tag_id) WHERE text = @text",
      { text },
    );
  // Matches the requests to the service but not the scripts, so the page itself can still load its
  // parts on the broken line.
  const SERVICE = /\/(api|is_ok)\b/;
  const breakLine = (page: Page) => page.route(SERVICE, (route) => route.abort());
  // The notice has to show first. Otherwise the line could be back before the page has met the
  // break at all.
  const mendLine = async (page: Page) => {
    await page.getByText("No connection at the moment").waitFor();
    await page.unroute(SERVICE);
  };
  const write = async (page: Page, text: string, breaks: "before the step" | "in the step") => {
    await page.getByTestId(":choose-type-note").click();
    await page.getByRole("textbox", { name: "Type a Note" }).fill(text);
    await pressNext(page);
    await pressNext(page);
    await page.getByLabel("Hana").check();
    // Here the folders have to be shown although the line is already gone.
    if (breaks === "before the step") await breakLine(page);
    await pressNext(page);
    await tick(page, "Science").check();
    // Here the folders are already on the screen, and the break comes just before they are left.
    if (breaks === "in the step") await breakLine(page);
    await pressNext(page);
    await mendLine(page);
    await waitForFeed(page);
    expect(foldersOf(text)).toEqual(["Science"]);
  };

  const child = await kivora.open("/#/student/login");
  await child.getByPlaceholder("TEXT CODE").fill(DEMO_CODES.room12);
  await child.keyboard.press("Enter");
  await child.getByTestId(":plus-button").click();
  await write(child, "My tooth is out.", "before the step");

  // Each time on another page: a second after a post the class counts anew, and tells of a line that breaks before that.
  const openTeacher = (path: string) => openAs(kivora, "teacher", path);
  const newPost = `/item/new/class/${DEMO.room12}`;
  await write(await openTeacher(newPost), "We wrote this in the woods.", "before the step");
  await write(await openTeacher(newPost), "And this on the way back.", "in the step");

  const teacher = await openTeacher(`/class/${DEMO.room12}`);
  // The class list has to be there before the line breaks, so that the break meets the new date
  // and not the loading of the page.
  await teacher.getByTestId(":show-class-list").getByRole("button", { name: /^Hana/ }).waitFor();
  const post = findPost(teacher, "And this on the way back.");
  await choose(post, "Edit Date");
  await breakLine(teacher);
  // 13:37 is what the post has to show as 1:37 PM once the line is back.
  await teacher.getByLabel("Time", { exact: true }).fill("13:37");
  await save(teacher);
  await mendLine(teacher);
  await post.getByText(/1:37 PM/).waitFor();
});
