/*
 * Checks the private notes that teachers keep on a post, typed or spoken: who may change or delete
 * them, how long they may be, and that families don't get to see them. Both tests open the notes
 * from the same post. The count on its button serves as a second witness that a note was stored or
 * removed.
 */
import { DEMO } from "../service/people/demo";
import { confirm, findPost, openAs, storedPost } from "./journal_page";
import { expect, test } from "./kivora";
import { recordASecond } from "./recording";

const ROOM = `/class/${DEMO.room12}`;
const BEAN = "First we put the bean";

test("teachers write, change and delete notes that only they see", async ({ kivora }) => {
  const page = await openAs(kivora, "coteacher", ROOM);
  const notesButton = findPost(page, BEAN).getByRole("button", { name: "Add Teacher Private Note" });
  await notesButton.click();
  const note = (words: string) => page.getByRole("listitem").filter({ hasText: words });
  // What another teacher wrote isn't his to change.
  await note("Ask Felix").waitFor();
  // count() doesn't wait, so the note has to be on show first, or zero would prove nothing.
  expect(await note("Ask Felix").getByRole("button").count()).toBe(0);

  const field = page.getByPlaceholder("Write a private note...");
  // Filling in 4999 characters and typing two more makes 5001: the "y" still fits, the "z" brings
  // the message, and 5000 remain.
  await field.fill("x".repeat(4999));
  await field.pressSequentially("yz");
  await page.getByText("Character Limit Reached").waitFor();
  await confirm(page);
  await expect.poll(() => field.inputValue()).toHaveLength(5000);
  await field.fill("He needs a longer ruler.");
  await field.press("Enter");
  await note("longer ruler").getByRole("button", { name: "Edit" }).click();
  // While a note is edited, two fields share the placeholder. The first is the one in the list,
  // the other is for new notes.
  await field.first().fill("He has a longer ruler now.");
  await field.first().press("Enter");
  await note("ruler now").getByText("a few seconds ago").waitFor();
  await notesButton.getByText("2", { exact: true }).waitFor();
  await note("ruler now").getByRole("button", { name: "Delete" }).click();
  await page.getByTestId(":warning-confirmation-btn").click();
  await note("ruler now").waitFor({ state: "detached" });
  await notesButton.getByText("1", { exact: true }).waitFor();

  // That of a teacher whose account is gone is left to whoever teaches the class.
  kivora.service.db.run("UPDATE private_note SET author_id = NULL");
  await page.reload();
  await notesButton.click();
  // The click fails if several buttons match, so this also shows that the orphaned note offers
  // just one, to delete it and not to edit it.
  await note("Ask Felix").getByRole("button").click();
  await page.getByTestId(":warning-confirmation-btn").click();
  await note("Ask Felix").waitFor({ state: "detached" });
});

test("a note can be said, and families see no notes", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", ROOM);
  page.on("dialog", (dialog) => void dialog.accept());
  const openRecorder = async () => {
    await findPost(page, BEAN).getByRole("button", { name: "Add Teacher Private Note" }).click();
    await page.getByRole("button", { name: "Add Voice Comment" }).click();
  };
  await openRecorder();
  await page.getByRole("button", { name: "Record voice" }).click();
  await recordASecond(page);
  await page.getByTestId(":done-recording").click();
  // Escape only loses the recording after a question, and takes back the question, too.
  const question = page.getByText("Your recording will be deleted.");
  await page.keyboard.press("Escape");
  await question.waitFor();
  await page.keyboard.press("Escape");
  await question.waitFor({ state: "detached" });
  // It outlives the page.
  const recording = page.getByRole("button", { name: "Remove recording" });
  await recording.waitFor();
  await page.reload();
  await openRecorder();
  await recording.waitFor();
  // Save is pressed only once, without a connection. The note must arrive by itself when the
  // connection is back.
  await page.context().setOffline(true);
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByText("No connection at the moment").waitFor();
  await page.context().setOffline(false);
  const voice = page.getByRole("listitem").filter({ has: page.locator("audio") });
  await voice.getByRole("button", { name: "Delete" }).waitFor();
  // A spoken note can be deleted but has no text to edit.
  expect(await voice.getByRole("button", { name: "Edit" }).count()).toBe(0);

  const parent = await openAs(kivora, "family", `/item/${storedPost(kivora, BEAN).item_id}`);
  // Waits until the post is drawn for the parent, since the missing button would otherwise be
  // counted on an empty page.
  await parent.getByTestId(":modal-title-1up-view").getByText("Felix").waitFor();
  expect(await parent.getByRole("button", { name: "Add Teacher Private Note" }).count()).toBe(0);
});
