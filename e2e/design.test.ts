/*
 * Drives sections of a gallery page in a real browser and checks how dialogs, menus, presses and
 * tooltips treat focus, keys, mouse, fingers and window size. A test opens its section by the hash
 * in the address, acts as a user would, then compares roles, texts, focus or measured boxes. The
 * page answers in its own time, so most steps poll or wait for a state before the next input;
 * without those waits a key could reach the wrong element. The tooltip test instead stops the
 * page's clock and moves it by hand.
 */
import type { Page } from "playwright-core";
import sharp from "sharp";
import { expectAccessible } from "./accessibility";
import { PHONE } from "./kivora";
import { pass } from "./post_page";
import { expect, test } from "./shared_pages";

/**
 * Compares by text, so elements with equal text look the same here. With nothing focused the
 * browser normally reports the body, which gives the text of the whole page and so fails an exact
 * match.
 */
const focused = (page: Page) => page.evaluate(() => document.activeElement?.textContent);

test("a dialog keeps the focus and gives it back", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#dialogs");
  await page.getByRole("button", { name: "ask in red" }).press("Enter");
  const dialog = page.getByRole("alertdialog", { name: "Permanently Delete Post?" });
  // The harmless answer has the focus first. Tab may follow only once it is there, or it would
  // start from somewhere else.
  await expect.poll(() => focused(page)).toBe("Cancel");
  await page.keyboard.press("Tab");
  // There is nothing more to read.
  await page.keyboard.press("ArrowDown");
  await expect.poll(() => focused(page)).toBe("Delete");
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  // Asked after the dialog is detached, since the focus returns to the button that opened it.
  await expect.poll(() => focused(page)).toBe("ask in red");
});

test("whoever was in a post that has gone comes to the next one, and not to its button of the same name", async ({
  shared,
}) => {
  const page = await shared.open("design/gallery.tsx#dialogs");
  await page.keyboard.press("Tab");
  await page.evaluate(() => {
    const list = document.createElement("section");
    // Setting innerHTML destroys the old article along with its focused button, as when a post
    // vanishes under its reader. The second call therefore leaves the focus without an element,
    // although a button with the same text stands in its place.
    const show = (title: string) =>
      (list.innerHTML = `<article>${title}: <button>Comment</button></article>`);
    document.querySelector("main")!.prepend(list);
    show("Beans");
    list.querySelector("button")!.focus();
    show("Kites");
  });
  // The article's text joins title and button, "Kites: " and "Comment". Focus on the new button
  // would read just "Comment".
  await expect.poll(() => focused(page)).toBe("Kites: Comment");
});

test("Escape closes the newest dialog only", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#alerts");
  await page.getByRole("button", { name: "Long dialog" }).click();
  await expect.poll(() => page.title()).toBe("A long dialog - Kivora");
  // Opens an alertdialog on top of the long dialog, so that Escape has two to choose from.
  await page.getByRole("button", { name: "Agree" }).click();
  await page.keyboard.press("Escape");
  await page.getByRole("dialog", { name: "Class Rules" }).waitFor();
  await expect.poll(() => page.getByRole("alertdialog").count()).toBe(0);
  // The corner lies outside the remaining dialog, so the click lands on its backdrop, and the page
  // reports that as the reason for closing.
  await page.mouse.click(5, 5);
  await expect.poll(() => page.getByTestId("closed-with").textContent()).toBe("backdropClick");
  await expect.poll(() => page.title()).toBe("Kivora");
});

test("keys read on in a long dialog, between its heading and its buttons", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#alerts", { viewport: { width: 900, height: 400 } });
  await page.getByRole("button", { name: "Long dialog" }).click();
  const dialog = page.getByRole("dialog", { name: "Class Rules" });
  // Measured from the top of the window, so the value changes when the text scrolls and stays when
  // an element is pinned. The last match counts where a text occurs more than once.
  const topOf = async (text: string) => (await dialog.getByText(text).last().boundingBox())!.y;
  const [heading, button] = [await topOf("Class Rules"), await topOf("Agree")];
  // Makes sure the text begins out of sight below the buttons; otherwise End would have nothing to
  // prove.
  expect(await topOf("We listen")).toBeGreaterThan(button);
  await page.keyboard.press("End");
  await expect.poll(() => topOf("We listen")).toBeLessThan(button);
  expect([await topOf("Class Rules"), await topOf("Agree")]).toEqual([heading, button]);
  // Where these would leave no room between them, they scroll along.
  await page.setViewportSize({ width: 450, height: 220 });
  await page.keyboard.press("End");
  // A negative top means that the heading has left the window at its upper edge.
  await expect.poll(() => topOf("Class Rules")).toBeLessThan(0);
});

test("the page stays where it is when dialogs take its scrollbar, and darkens as a whole", async ({
  shared,
}) => {
  const open = (width: number) =>
    shared.open("design/gallery.tsx#alerts", { viewport: { width, height: 400 } });
  let page = await open(900);
  // Reads the variable `page` at each call, so after a reassignment the same helper measures the
  // new page.
  const width = () => page.locator("main").evaluate((main) => main.clientWidth);
  let before = await width();
  // Something must take width from the page at first, or its staying unchanged later would say
  // nothing.
  expect(before).toBeLessThan(900);
  // Takes a screenshot of a single pixel near the lower edge and returns its brightness, from 0
  // for black to 255 for white.
  const lightAt = async (x: number) => {
    const point = await page.screenshot({ clip: { x, y: 395, width: 1, height: 1 } });
    return (await sharp(point).greyscale().raw().toBuffer())[0]!;
  };
  const light = [await lightAt(before - 5)];
  for (const button of ["Long dialog", "Agree"]) {
    await page.getByRole("button", { name: button }).click();
    // Each further dialog must darken the page by more than 20 levels against the last reading:
    // from 250, say, to below 230.
    await expect.poll(() => lightAt(before - 5)).toBeLessThan(light.at(-1)! - 20);
    light.push(await lightAt(before - 5));
    // Five pixels beyond the old content edge, where the scrollbar was, the shade must match that
    // of the page within 10 levels.
    expect(Math.abs((await lightAt(before + 5)) - light.at(-1)!)).toBeLessThan(10);
    expect(await width()).toBe(before);
  }

  // A menu that leads to a dialog rests the page before it does.
  page = await shared.open("design/gallery.tsx#menus", { viewport: { width: 900, height: 400 } });
  before = await width();
  await page.getByRole("button", { name: /^Post/ }).click();
  await page.getByRole("menuitem", { name: "Copy & Edit" }).click();
  await page.getByRole("dialog", { name: "Copy & Edit" }).waitFor();
  expect(await width()).toBe(before);

  // This one fills the window, scrollbar and all.
  page = await open(590);
  before = await width();
  await page.getByRole("button", { name: "Long dialog" }).click();
  const { width: filled } = (await page.getByRole("dialog").locator("section").boundingBox())!;
  expect([filled, await width()]).toEqual([590, before]);
});

test("a double click leaves open what its first half has opened", async ({ shared }) => {
  for (const options of [{}, PHONE]) {
    const page = await shared.open("design/gallery.tsx#menus", options);
    for (const [button, role] of [
      ["Account", "menu"],
      ["Open", "dialog"],
      ["From left", "dialog"],
    ] as const) {
      // The first time its script may come only after both clicks.
      for (const press of ["click", "dblclick"] as const) {
        // With "dblclick" the second click arrives when the first may already have opened
        // something, and must not count as a press outside or a second toggle.
        await page.getByRole("button", { name: button })[press]();
        await page.getByRole(role).waitFor();
        await page.keyboard.press("Escape");
        await page.getByRole(role).waitFor({ state: "detached" });
      }
    }
  }
});

test("the button of a menu closes it again", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#menus");
  const button = page.getByRole("button", { name: "Account" });
  await button.click();
  await page.getByRole("menu").waitFor();
  // A quicker press would be half of a double click.
  await pass(page, 600);
  // `force` skips Playwright's check that the button itself would receive the click, which an open
  // menu may prevent by covering the page.
  await button.click({ force: true });
  await expect.poll(() => page.getByRole("menu").count()).toBe(0);
});

test("a menu opens below its button, and beside it where only the whole window has room", async ({
  shared,
}) => {
  const open = async (group: string, name: RegExp, height: number) => {
    const page = await shared.open(`design/gallery.tsx#${group}`, { viewport: { width: 1280, height } });
    const button = page.getByRole("button", { name }).first();
    await button.click();
    // As soon as it has found its place.
    await page.getByRole("menu").hover();
    const [below, menu] = [(await button.boundingBox())!, (await page.getByRole("menu").boundingBox())!];
    return { isBelow: menu.y > below.y, height: menu.height };
  };
  expect(await open("inputs", /More Options/, 1600)).toMatchObject({ isBelow: true });
  const { height } = await open("menus", /^Post/, 700);
  // Leaves room for the menu in the window as a whole but not beneath the button: a menu 300.5
  // high gives a window of 321. An equal height in the next check shows that the menu was not
  // squeezed.
  const low = Math.ceil(height) + 20;
  expect(await open("menus", /^Post/, low)).toMatchObject({ height });

  // Nor does the page move away from it when somebody opens it by a key.
  const page = await shared.open("design/gallery.tsx#menus", { viewport: { width: 1280, height: low } });
  await page.getByRole("button", { name: /^Post/ }).focus();
  // Scrolls after focusing, because focusing can itself scroll the page and would spoil the 40.
  await page.evaluate(() => scrollTo(0, 40));
  await page.keyboard.press("Enter");
  await expect.poll(() => focused(page)).toBe("Edit Post");
  expect(await page.evaluate(() => scrollY)).toBe(40);
});

test("errors offer what helps", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#alerts");
  const answers = async (error: string) => {
    // `exact` keeps a name from also matching longer ones that contain it.
    await page.getByRole("button", { name: error, exact: true }).click();
    const buttons = page.getByRole("alertdialog").getByRole("button");
    // Before that no key reaches the dialog.
    await buttons.and(page.locator(":focus")).waitFor();
    return buttons.allTextContents();
  };
  expect(await answers("Error: edit")).toEqual(["Cancel", "Edit Recipients"]);
  await page.keyboard.press("Escape");
  await expect.poll(() => page.getByTestId("closed-with").textContent()).toBe("cancel");
  expect(await answers("Error: retry of a page")).toEqual(["Go Back", "Retry"]);
  await page.keyboard.press("Escape");
  // Escape on this error goes back in the history, to the blank page before the gallery. Going
  // forward brings the gallery back for the last case.
  await page.waitForURL("about:blank");
  await page.goForward();

  expect(await answers("Error: logout")).toEqual(["Sign In"]);
  await page.keyboard.press("Escape");
  // Browsers can refuse the first Escape on a native dialog and still obey a second in a row, so
  // one would prove too little.
  await page.keyboard.press("Escape");
  await page.mouse.click(5, 5);
  await expect.poll(() => page.getByRole("alertdialog").count()).toBe(1);
});

/** Moves one finger, as the browser itself sees it. */
async function swipe(page: Page, testId: string, distance: number): Promise<void> {
  const box = (await page.getByTestId(testId).boundingBox())!;
  const [x, y] = [box.x + 10, box.y + 10];
  const fingers = await page.context().newCDPSession(page);
  // `way` is compared with undefined because 0 is a real position, that of the first touch. The
  // end of a touch must list no points.
  const send = (type: "touchStart" | "touchMove" | "touchEnd", way?: number) =>
    fingers.send("Input.dispatchTouchEvent", {
      type,
      touchPoints: way === undefined ? [] : [{ x: x + way, y }],
    });
  await send("touchStart", 0);
  await send("touchMove", distance);
  await send("touchEnd");
}

test("a finger that drags does not press, and never hovers", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#pressing", PHONE);
  const heard = page.getByTestId("heard");
  await swipe(page, ":press", 26);
  // This holds even before anything arrives. The later "press", rather than "press, press", shows
  // that the drag of 26 was not merely heard late; 25 is still a press.
  await expect.poll(() => heard.textContent()).toBe("");
  await swipe(page, ":press", 25);
  await expect.poll(() => heard.textContent()).toBe("press");
  await expect.poll(() => page.getByTestId(":press").textContent()).toBe("inactive");
  // Forced, since Playwright would otherwise wait for the element to become enabled. It adds
  // nothing to the list, whereas the one that only looks disabled adds the second press.
  await page.getByTestId(":disabled").tap({ force: true });
  await page.getByTestId(":looks-disabled").tap();
  await expect.poll(() => heard.textContent()).toBe("press, press");
});

test("mouse and keyboard press and hover", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#pressing");
  const heard = page.getByTestId("heard");
  // Waits for "attached" because an element that is still empty may have no size and would not
  // count as visible.
  await heard.waitFor({ state: "attached" });
  await page.mouse.move(5, 5);
  await page.getByTestId(":press").hover();
  await page.getByText("hover", { exact: true }).waitFor();
  await page.mouse.down();
  await page.getByText("active", { exact: true }).waitFor();
  await page.mouse.up();
  await page.keyboard.press("Tab");
  await page.getByTestId(":press").press("Enter");
  await page.getByTestId(":press").press(" ");
  // One press each from the mouse, Enter and the space bar.
  await expect.poll(() => heard.textContent()).toBe("press, press, press");
});

test("only presses that begin and end outside count as outside", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#pressing");
  const heard = page.getByTestId("heard-outside");
  await page.getByTestId(":inside").hover();
  await page.mouse.down();
  await page.getByTestId(":neighbour").hover();
  await page.mouse.up();
  // The press began inside and ended on the neighbour, so it is not reported. Only the full click
  // that follows is.
  await expect.poll(() => heard.textContent()).toBe("");
  await page.getByTestId(":neighbour").click();
  await expect.poll(() => heard.textContent()).toBe("Neighbour");
});

test("a menu leads by keyboard to a dialog, and the focus comes back", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#menus");
  await page.getByRole("button", { name: /^Post/ }).press("Enter");
  // Matches an entry only while it has the focus, so waiting for it also waits until keys will
  // reach it.
  const entry = (name: string) => page.getByRole("menuitem", { name }).and(page.locator(":focus"));
  await entry("Edit Post").waitFor();
  await page.keyboard.press("ArrowDown");
  await entry("Copy & Edit").press("Enter");

  const dialog = page.getByRole("dialog", { name: "Copy & Edit" });
  await dialog.getByRole("button").click();
  await page.getByRole("menu").waitFor();
  await page.keyboard.press("Escape");
  await page.getByRole("menu").waitFor({ state: "detached" });
  // The first Escape closes the menu opened within the dialog and leaves the dialog itself for the
  // second.
  await expect.poll(() => dialog.count()).toBe(1);
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  // The one press around the menu was that of the button itself.
  await expect.poll(() => focused(page)).toBe("Post, 1 presses");
});

test("on phones a menu rises from below", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#menus");
  // 599 is the widest window that still gets the sheet, which has the role of a dialog; from 600
  // on the same button opens a menu.
  await page.setViewportSize({ width: 599, height: 700 });
  await page.getByRole("button", { name: /^Post/ }).click();
  const sheet = page.getByRole("dialog", { name: "Post" });
  await expect.poll(() => focused(page)).toBe("Edit Post");
  await expect.poll(() => sheet.getByRole("separator").count()).toBe(4);
  await page.keyboard.press("Escape");
  await page.setViewportSize({ width: 600, height: 700 });
  await page.getByRole("button", { name: /^Post/ }).click();
  await page.getByRole("menu", { name: "Post" }).waitFor();
});

// `test.for` hands over the group as the first argument and the fixtures as the second, and makes
// a separate test for each group.
test.for(["alerts", "buttons", "display", "fields", "icons", "menus"])(
  "everyone can use the %s",
  async (group, { shared }) => {
    const page = await shared.open(`design/gallery.tsx#${group}`);
    await page.getByRole("main").waitFor();
    await expectAccessible(page, "main");
  },
);

test("everyone can use an open dialog", async ({ shared }) => {
  const page = await shared.open("design/gallery.tsx#dialogs");
  await page.getByRole("button", { name: "ask in red" }).click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).waitFor();
  await expectAccessible(page, "dialog");
});

test("a tap shows a tooltip for three seconds, however often one taps", async ({ workbench }) => {
  const page = await workbench.open("design/gallery.tsx#menus", { ...PHONE, hasOwnClock: true });
  const tooltip = page.getByRole("tooltip");
  const button = page.getByRole("button", { name: "Who sees it?" });
  // The first time its script has to come, for which the clock must go. Keys keep it open until then.
  await button.focus();
  await tooltip.waitFor();
  await button.blur();
  await tooltip.waitFor({ state: "detached" });
  // From here the page's timers run only through `runFor`. The moment lies a second ahead because
  // the clock cannot be paused in its own past.
  await page.clock.pauseAt(Date.now() + 1000);
  await button.tap();
  await tooltip.waitFor();
  await page.clock.runFor(2900);
  // Comes 2900 ms after the first tap and must neither hide the tooltip nor start its time anew.
  // The last 100 ms complete the 3000, while a restarted timer would keep it until 5900.
  await button.tap();
  await expect.poll(() => tooltip.count()).toBe(1);
  await page.clock.runFor(100);
  await tooltip.waitFor({ state: "detached" });
});
