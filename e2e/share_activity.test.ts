/*
 * Follows a teacher through two journeys in the activity library: sharing an activity and
 * withdrawing it, and arranging a collection with its resources. Both begin at the same address
 * and work through the page alone, so each step relies on the state that the step before has left.
 * The cards lie in a frame, while menus, dialogs and alerts belong to the page around it; hence
 * the two kinds of locators.
 */
import { demoActivityId } from "../service/activities/demo";
import { expect, test } from "./kivora";
import { openAs } from "./sign_in";

const OWN = `/activities/library?my_library&promptId=${demoActivityId("moon")}`;

test("what a teacher publishes is found by colleagues, until it is withdrawn", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", OWN);
  const choose = async (name: string) => {
    await page.getByRole("button", { name: "More Options" }).click();
    await page.getByRole("menuitem", { name, exact: true }).click();
  };
  // Waits until the alert is gone as well, so that neither the next key nor the next call can meet
  // the old one.
  const answer = async (words: string) => {
    await page.getByRole("alertdialog").getByText(words).waitFor();
    await page.keyboard.press("Enter");
    await page.getByRole("alertdialog").waitFor({ state: "detached" });
  };
  // The exact name keeps "Share" from matching "Share to Community Library" too, and last() picks
  // one where a label stands on the page more than once.
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();

  await choose("Share Activity");
  await press("Share to School & District Libraries");
  // No library is chosen yet, so this first attempt has to be refused. The second, after
  // Willowbrook Primary is ticked, goes through.
  await press("Share");
  await answer("Activity must be shared to a School or District Library.");
  await page.getByText("Libraries", { exact: true }).click();
  await page.getByRole("checkbox", { name: "Willowbrook Primary" }).click();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await press("Share");
  await answer("Your activity has been submitted.");

  // The colleague comes only after the activity has been submitted, so their first load of the
  // library must already contain it.
  const colleague = await openAs(kivora, "coteacher", "/activities/library?school");
  const found = colleague
    .frameLocator("#js-library-v2-iframe")
    .locator(".card", { hasText: "Watch the Moon" });
  await found.waitFor();
  await press("Remove");
  // The button that confirms has the same name as the one just pressed, so it is looked for inside
  // the alert.
  await page.getByRole("alertdialog").getByRole("button", { name: "Remove" }).click();
  await answer("Your activity has been removed from your School and District Libraries.");
  await colleague.reload();
  // count() doesn't wait, and a list that is still loading has no cards either. Once some other
  // card is there, a count of 0 means that the activity is really gone.
  await colleague.frameLocator("#js-library-v2-iframe").locator(".card").first().waitFor();
  expect(await found.count()).toBe(0);

  await press("Back");
  await press("Share to Community Library");
  // Seen once before the activity is contributed, so that its absence at the end shows that it
  // went away and not that it was never there.
  const grades = page.getByRole("button", { name: "Grade Levels" });
  await grades.waitFor();
  await press("Contribute Activity!");
  await page.getByRole("alertdialog").waitFor();
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Remove from Community Library" }).waitFor();
  // Nothing would save another choice now.
  expect(await grades.count()).toBe(0);
});

test("a collection gets an order with headings, and what helps teachers with it", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", OWN);
  const library = page.frameLocator("#js-library-v2-iframe");
  // The first round creates the collection and the second finds it, so the moon stands in place 1
  // and the bean in place 2.
  for (const id of ["moon", "bean"]) {
    await page.goto(`/#/activities/library?my_library&promptId=${demoActivityId(id)}`);
    // Only the hash changes between the rounds. Without this wait the menu could still be opened
    // for the activity of the round before.
    await page
      .getByRole("heading", { level: 1, name: id === "moon" ? "Watch the Moon" : "A Bean Grows" })
      .waitFor();
    await page.getByRole("button", { name: "More Options" }).click();
    await page.getByRole("menuitem", { name: "Add to Collection" }).click();
    if (id === "moon") {
      await page.getByPlaceholder("New collection").fill("Spring");
      await page.getByRole("button", { name: "Create", exact: true }).click();
    }
    await page.getByRole("checkbox", { name: "Spring" }).click();
    await page.getByText("Added to Spring").waitFor();
  }
  await page.getByRole("button", { name: "View Collection" }).click();
  await library.getByRole("heading", { name: "Spring" }).waitFor();
  const editCollection = async () => {
    await library.getByRole("button", { name: "More Options" }).click();
    await page.getByText("Edit Collection", { exact: true }).click();
  };
  await editCollection();
  const editor = page.getByRole("dialog", { name: "Edit Collection" });
  // Stays unsaved while the order is changed and saved. That is why Escape further down leads to a
  // question that "Leave" has to answer.
  await editor.getByLabel("Collection Name").fill("Early Spring");

  await page.getByText("Change Activity Order").click();
  const order = page.getByRole("dialog", { name: /^Change Order/ });
  // By the keys, as one may do it without a mouse.
  await order.getByRole("button", { name: "Move" }).last().focus();
  // Space picks up the last entry, the bean, and ArrowUp takes it from place 2 to place 1. The
  // Space after the loop puts it down there.
  for (const [key, place] of [
    ["Space", "Place 2 of 2"],
    ["ArrowUp", "Place 1 of 2"],
  ]) {
    await page.keyboard.press(key);
    await order.getByText(place).waitFor({ state: "attached" });
    // The list listens for the next key a moment later.
    await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)));
  }
  await page.keyboard.press("Space");
  await order.getByRole("button", { name: "Add Section" }).click();
  await page.getByLabel("Section Name").fill("First weeks");
  await page.getByRole("button", { name: "Add", exact: true }).click();
  await order.getByText("First weeks").waitFor();
  await order.getByRole("button", { name: "Save", exact: true }).click();
  await library.getByRole("heading", { name: "First weeks" }).waitFor({ state: "attached" });
  // What was typed before is still there, and not saved.
  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Leave", exact: true }).click();
  await editor.waitFor({ state: "detached" });

  await editCollection();
  await page.getByText("View / Update").click();
  const resources = page.getByRole("dialog", { name: "Implementation Resources" });
  const isSaved = async () => {
    await page.getByText("Changes saved").waitFor();
    await page.keyboard.press("Enter");
    await page.getByText("Changes saved").waitFor({ state: "detached" });
  };
  await page.getByRole("button", { name: "Add New" }).click();
  const fields = {
    title: "Film",
    description: "Seeds in fast motion",
    cta: "Watch",
    thumbnail: "https://kivora.test/a.png",
  };
  for (const [name, text] of Object.entries(fields)) await page.getByLabel(name, { exact: true }).fill(text);
  // A script in place of a web address is refused, and the form keeps the rest: only this field is
  // filled again before the next Submit.
  await page.getByLabel("url", { exact: true }).fill("javascript:alert(1)");
  await page.getByRole("button", { name: "Submit" }).click();
  await page.getByText("is no web address").waitFor();
  await page.keyboard.press("Enter");
  await page.getByLabel("url", { exact: true }).fill("https://kivora.test/seeds");
  await page.getByRole("button", { name: "Submit" }).click();
  await isSaved();
  await page.getByRole("button", { name: "Add New" }).click();
  // The later keys win: the title becomes "Song" instead of "Film", the url is added, and the
  // other three texts stay the same.
  for (const [name, text] of Object.entries({ ...fields, title: "Song", url: "https://kivora.test/song" })) {
    await page.getByLabel(name, { exact: true }).fill(text);
  }
  await page.getByRole("button", { name: "Submit" }).click();
  await isSaved();
  // What is typed for one stays while another goes.
  await resources.getByRole("button", { name: "Edit", exact: true }).last().click();
  await page.getByLabel("title", { exact: true }).fill("Seeds");
  // A Playwright click fails when its locator matches several elements, so just one Delete may be
  // on offer while the last entry is being edited.
  await resources.getByRole("button", { name: "Delete" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Confirm" }).click();
  await isSaved();
  await expect.poll(() => page.getByLabel("title", { exact: true }).inputValue()).toBe("Seeds");
  await page.getByRole("button", { name: "Submit" }).click();
  await isSaved();
  // The resources are saved first and the collection after them, as their dialog was opened from
  // the editor.
  await resources.getByRole("button", { name: "Save", exact: true }).click();
  await editor.getByRole("button", { name: "Save", exact: true }).click();

  await library.getByRole("link", { name: "Watch", exact: true }).waitFor();
  await library.getByRole("heading", { name: "Seeds" }).waitFor();
  // The moon was added first, so this order can only come from the move by keys. allTextContents()
  // doesn't wait for the list, hence the poll.
  await expect
    .poll(() => library.locator(".card .name").allTextContents())
    .toEqual(["A Bean Grows", "Watch the Moon"]);
});
