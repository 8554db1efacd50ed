/*
 * Goes through the writing of activities in a real browser and compares what the page shows with
 * the rows in the service's database. Tabs are closed, activities deleted and the line cut at
 * awkward moments, and the work has to be there afterwards. The steps of each test build on each
 * other, so their order matters. Before a tab is closed, the test polls the stored unfinished
 * work, as closing sooner could lose what the next tab looks for.
 */
import { onTestFinished } from "vitest";
import { DEMO } from "../service/people/demo";
import { expect, test, type Kivora } from "./begun_work";
import { clickTwice } from "./fast_presses";
import { draw, pressDone, unfinishedWork, waitForAutosave, waitForCanvas } from "./post_page";
import { startRelay } from "./relay";
import { openAs } from "./sign_in";

const storedActivity = ({ service }: Kivora, name: string) =>
  service.db.get<Record<string, unknown>>("SELECT * FROM activity WHERE name = @name", { name });

test("a teacher writes an activity with a template, and finds it in the library", async ({ kivora }) => {
  const first = await openAs(kivora, "teacher", `/class/${DEMO.room12}`);
  await first.goto("/#/activities/library/create/class");
  await first.getByLabel("Activity Name").fill("How does a bean grow?");
  await first.getByLabel("Student Instructions").fill("Draw it on day 1, day 5 and day 12.");
  // Locators are strict: if the two presses opened two dialogs, the lookup of a single one below
  // would fail.
  await clickTwice(first.getByRole("button", { name: "Add template for student responses" }));
  await first.getByTestId(":choose-type-canvas").click();
  await first.getByRole("dialog").getByRole("button", { name: "Exit" }).click();
  await draw(first);
  // The tab is closed in the middle of the drawing.
  await waitForAutosave(first);
  // Here the work is stored as a template still being attached, which is the state that the next
  // tab has to take up.
  await expect.poll(() => unfinishedWork(first, "activities")).toContain('"attaching":"template"');
  await first.close();
  // A new tab of the same context shares its cookies and stored data, so it stands for the same
  // teacher coming back.
  const page = await first.context().newPage();
  await page.goto(`/#/class/${DEMO.room12}`);
  await page.getByTestId(":journal-feed").waitFor();
  // Only the hash differs from the address before, so nothing is loaded anew: the offer to go on
  // has to come within the running app. The third tab below gets it on a fresh load instead.
  await page.goto("/#/activities/library/create/class");
  await page.getByRole("alertdialog").getByRole("button", { name: "Edit" }).click();
  await waitForCanvas(page);
  await page.goBack();
  // Cancel stays in the canvas, where `pressDone` is needed next.
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await pressDone(page);
  await page.getByText("Template Attached").waitFor();
  // Nothing that was typed is lost on a way back by mistake.
  await page.goBack();
  await page.getByText("Delete New Activity?").waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();

  // Nor when the tab is closed.
  await expect.poll(() => unfinishedWork(page, "activities")).toMatch(/"template_item_id":"/);
  // The pattern above ends with an opening quote, so an id of `null` doesn't match: the tab is
  // closed only when the template has an id.
  await page.close();
  const next = await page.context().newPage();
  await next.goto("/#/activities/library/create/class");
  // One press alone throws nothing away.
  for (const name of ["Delete", "Cancel", "Edit"]) {
    // Delete leads to a second question, its Cancel back to the first, and Edit takes up the work,
    // which must have outlived both.
    await next.getByRole("alertdialog").getByRole("button", { name }).click();
  }
  await next.getByText("Template Attached").waitFor();
  await next.getByRole("button", { name: "Save", exact: true }).click();
  await next.waitForURL(/activities\/library\?.*my_library/);
  // Polled, as the clearing may end after the address has changed. Both lists count: the form is
  // kept under "activities", and nothing of the template may stay behind under "posts".
  await expect.poll(() => unfinishedWork(next, "activities")).toBe("[]");
  await expect.poll(() => unfinishedWork(next, "posts")).toBe("[]");
  const stored = storedActivity(kivora, "How does a bean grow?");
  // Written from the library, the activity belongs to no class. Other columns of the row aren't
  // compared here.
  expect(stored).toMatchObject({
    text: "Draw it on day 1, day 5 and day 12.",
    template_item_id: expect.any(String),
    class_id: null,
    state: "library",
  });
  const canvasOf = (itemId: string) =>
    kivora.service.db.column("SELECT canvas FROM item_page WHERE item_id = @itemId", { itemId })[0];
  // Kept as text, to be compared character by character after the discarded change at the end.
  const drawing = canvasOf(stored!.template_item_id as string);
  expect(drawing).toContain('"kivoraGroupType":"drawing"');

  // A changed template is given up together with the rest.
  await next.getByRole("button", { name: "More Options" }).click();
  await next.getByRole("menuitem", { name: "Edit Activity", exact: true }).click();
  await next.getByRole("button", { name: "View Template" }).click();
  await draw(next, 300, 400);
  // Done only leaves the canvas. Save is never pressed in the form, so Discard still has to give
  // up the new drawing.
  await pressDone(next);
  await next.getByRole("button", { name: "Back" }).click();
  await next.getByRole("alertdialog").getByRole("button", { name: "Discard" }).click();
  await next.getByRole("button", { name: "More Options" }).waitFor();
  // Here the whole row is compared, so a change in any column fails. The canvas is looked up by
  // the former id, which shows that the old item wasn't drawn over.
  expect(storedActivity(kivora, "How does a bean grow?")).toEqual(stored);
  expect(canvasOf(stored!.template_item_id as string)).toBe(drawing);
});

test("a begun change of an activity that a colleague deletes goes on where a new one is written", async ({
  kivora,
}) => {
  const { db } = kivora.service;
  const { prompt_id, name } = db.get<{ prompt_id: string; name: string }>(
    "SELECT prompt_id, name FROM activity WHERE class_id = @room12 AND state = 'published'",
    DEMO,
  )!;
  const page = await openAs(kivora, "teacher", `/activities/${prompt_id}/edit`);
  await page.getByLabel("Student Instructions").fill("Sing it to your fish.");
  await expect.poll(() => unfinishedWork(page, "activities")).toContain("Sing it to your fish.");
  await page.close();
  // Deleted directly in the database while no tab is open, so the page learns of it only when it
  // comes back.
  db.run("DELETE FROM activity WHERE prompt_id = @prompt_id", { prompt_id });
  const next = await page.context().newPage();
  await next.goto("/#/activities/library/create/class");
  await next.getByText(`continue “${name}” where you left off`).waitFor();
  await next.getByRole("alertdialog").getByRole("button", { name: "Edit" }).click();
  // `inputValue` answers at once, perhaps before the form is filled, hence the poll. The name was
  // never typed here: it has to come from the kept work, as the row is gone.
  await expect.poll(() => next.getByLabel("Activity Name").inputValue()).toBe(name);
  await expect.poll(() => next.getByLabel("Student Instructions").inputValue()).toBe("Sing it to your fish.");
});

test("whoever won't wait for a broken line loses no word, is moved nowhere, and finds all done", async ({
  kivora,
}) => {
  // The page reaches the service through the relay, so `cut` and `mend` break the line for the
  // page, while `stored` still reads the database directly.
  const relay = await startRelay(kivora);
  onTestFinished(relay.stop);
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}`, { baseURL: relay.url });
  const instructions = page.getByLabel("Student Instructions");
  const save = page.getByRole("button", { name: "Save", exact: true });
  const goOn = page.getByRole("button", { name: "Continue" });
  const remove = page.getByRole("button", { name: "Remove from My Library" });
  const stored = () =>
    kivora.service.db.all("SELECT name, text FROM activity WHERE name LIKE 'Comets %' ORDER BY name");
  // Loads and fills the form while the line holds, cuts it just before Save, and presses Continue
  // instead of waiting. It returns with the line still cut, so each caller has to mend it.
  const writeNew = async (name: string) => {
    await page.goto("/#/activities/library/create/class");
    await page.getByLabel("Activity Name").fill(name);
    await instructions.fill("Draw one.");
    relay.cut();
    await save.click();
    await goOn.click();
  };
  // They write on: that changes what has arrived.
  await writeNew("Comets 1");
  // Typed while the first save is still under way: its late answer must not put the older words
  // back. The second Save has to change the same activity, as the list below has "Comets 1" just
  // once.
  await instructions.fill("Draw one. Name it.");
  relay.mend();
  await expect.poll(() => save.isEnabled()).toBe(true);
  expect(await instructions.inputValue()).toBe("Draw one. Name it.");
  await save.click();
  await page.waitForURL(/my_library/);
  // The way back leads past the form.
  await page.goBack();
  await page.waitForURL(new RegExp(`/class/${DEMO.room12}$`));
  await page.goForward();
  await page.waitForURL(/my_library/);
  // What is still on its way when the line breaks tells of that over the next page.
  await remove.waitFor();

  // They go elsewhere.
  await writeNew("Comets 2");
  await page.getByRole("button", { name: "Back" }).click();
  await page.waitForURL(/my_library/);
  // Noted before the line is mended, to show that the late answer moves nobody.
  const address = page.url();
  relay.mend();
  // Has to come before the address is compared: until the save has arrived, nothing could have
  // moved the page.
  await page.getByText("all has arrived").waitFor();
  expect(page.url()).toBe(address);
  expect(stored()).toEqual([
    { name: "Comets 1", text: "Draw one. Name it." },
    { name: "Comets 2", text: "Draw one." },
  ]);

  await page.goto("/#/activities/library?my_library");
  // The cards stand in a frame of their own and are looked up through it; the buttons to remove
  // one are on the page itself.
  const library = page.frameLocator("#js-library-v2-iframe");
  await library.locator(".card", { hasText: "Comets 2" }).getByRole("link").click();
  await remove.waitFor();
  relay.cut();
  await remove.click();
  await page.getByTestId(":remove-from-library-btn").click();
  await goOn.click();
  await page.goBack();
  relay.mend();
  await library.locator(".card", { hasText: "Comets 2" }).waitFor({ state: "detached" });
  // A list still loading would lack "Comets 2" as well. That "Comets 1" is there shows that the
  // list is drawn and only one has gone.
  await library.locator(".card", { hasText: "Comets 1" }).waitFor();
});
