/*
 * Gives small pages of fixed markup to `findOddLooks` and compares what it answers. A row holds a
 * title, the markup and a piece of the expected fault; an empty piece means that the look has to
 * pass. Faulty looks stand beside similar harmless ones, so a rule that is too strict fails here
 * as well.
 */
import { newDevice } from "./chromium";
import { expect, test } from "./kivora";
import { findOddLooks } from "./looks";

/**
 * Sixty paragraphs are far higher than the boxes of 300 or 400 pixels below, so there is something
 * to scroll.
 */
const LIST = "<p>Words</p>".repeat(60);
const NARROW = "width: 50px; overflow: hidden; white-space: nowrap";

test.for([
  ["a page with a strip of nothing below it", `<p style="margin-bottom: 100vh">Words</p>`, "An empty strip"],
  ["a long page", LIST, ""],
  [
    "a list within a long page",
    `<div style="height: 400px; overflow: auto">${LIST}</div>${LIST}`,
    "Two scrollbars",
  ],
  ["a list beside it", `<nav style="width: 200px; height: 400px; overflow: auto">${LIST}</nav>${LIST}`, ""],
  [
    "a conversation that begins at its end",
    `<div style="display: flex; flex-direction: column-reverse; height: 400px; overflow: auto">${LIST}</div>`,
    "",
  ],
  [
    "a dialog that scrolls as a whole",
    `<dialog open aria-labelledby="rules" style="height: 300px; overflow: auto"><h2 id="rules">Rules</h2>${LIST}</dialog>`,
    "The heading",
  ],
  [
    "a button on another one",
    `<button>Save</button><button style="margin-left: -20px">Leave</button>`,
    "On top",
  ],
  [
    "a bar that stays above buttons",
    `<button>Save</button><nav style="position: fixed; top: 12px"><a href="/">Home</a></nav>`,
    "",
  ],
  [
    "links that go on in the next line",
    `<p style="width: 100px"><a href="/">All our old classes</a> <a href="/">All our new classes</a></p>`,
    "",
  ],
  ["half a word", `<p style="${NARROW}">Somewhere</p>`, "Words end"],
  ["half a word with three dots", `<p style="${NARROW}; text-overflow: ellipsis">Somewhere</p>`, ""],
])("%s", async ([, look, fault], { browser }) => {
  const device = await newDevice(browser, {});
  const page = await device.newPage();
  // Without the doctype the browser would fall into quirks mode, where the body scrolls in place
  // of the root element that `findOddLooks` measures.
  await page.setContent(`<!doctype html>${look}`);
  // The whole list is compared, so a second fault in the same look fails the test, too.
  expect(await findOddLooks(page, "body")).toEqual(fault ? [expect.stringContaining(fault!)] : []);
  await device.close();
});
