// @vitest-environment jsdom
// @vitest-environment-options { "resources": null }
import { beforeEach, expect, test, vi } from "vitest";
import { identifyRequests, startVisit } from "../api/exchange";
import { flagStore } from "../flags/flag_store";
import { queryPreservingHistory } from "../routing/history";
import { SessionReplay, type ReplayPart } from "./session_replay";

/**
 * Giving this to the flag store starts the recorder, and an empty object ends it.
 */
const ASKED_FOR = { "enable-datadog-rum-replay": true };
const parts: ReplayPart[] = [];
/**
 * The new length that push gives is at least 1, so a part counts as delivered and the recording
 * goes on.
 */
const deliver = vi.fn<(part: ReplayPart) => Promise<boolean>>((part) =>
  Promise.resolve(Boolean(parts.push(part))),
);
/**
 * An event with a node directly in its data holds a whole page, so this counts how often a
 * recording began.
 */
const wholePages = () => parts.flatMap(({ events }) => events).filter(({ data }) => data.node);
/**
 * As long as PART_MS, so one hand-over falls due. The async form also lets the awaited delivery
 * settle.
 */
const nextPart = () => vi.advanceTimersByTimeAsync(5000);

let person = "person.1";
identifyRequests(() => ({ personId: person }));
// Must come before start(), whose interval would otherwise run on real time.
vi.useFakeTimers();
new SessionReplay(deliver).start();

// Ending the recording hands over what is left of the test before. Only then are the parts
// emptied, or those events would count for the next test.
beforeEach(async () => {
  flagStore.flags = {};
  await nextPart();
  parts.length = 0;
  document.body.innerHTML = "";
});

test("shows how a page is used, and nothing of what people have on it", async () => {
  const own = `
    <h1 class="title" title="Sam">Sam</h1>
    <a href="/#/class/class.7?token=Sam" aria-label="Sam" data-name="Sam">Sam</a>
    <img src="http://127.0.0.1/files/Sam.png" alt="Sam"><canvas aria-label="Sam"></canvas><video src="Sam.mp4"></video>
    <div style="width: 7px; background-image: url(Sam.png)"></div>
    <input value="Sam" placeholder="Sam"><input type="submit" value="Sam"><input type="password"><textarea>Sam</textarea>
    <select><option value="Sam" selected>Sam</option></select>
    <style>.card { color: red }</style>`;
  document.title = "Sam";
  document.body.innerHTML = `<main>${own}</main><img src="/images/cloud.svg">`;
  const [main] = document.getElementsByTagName("main");
  // Asked for only once the page is filled, so the first part holds the whole page and the second
  // only what changes below.
  flagStore.flags = ASKED_FOR;
  await nextPart();
  const [heading, link] = main!.children;
  const [field, button] = main!.getElementsByTagName("input");
  // The new values still contain "Sam", so a change that slips through unmasked is found like the
  // first text.
  heading!.firstChild!.nodeValue = "Sam!";
  link!.setAttribute("aria-label", "Sam!");
  button!.setAttribute("value", "Sam!");
  field!.value = "Sam!";
  field!.dispatchEvent(new Event("input", { bubbles: true }));
  main!.insertAdjacentHTML("beforeend", own);
  // The position marks the event: 1111 must turn up in the parts, 2222 on a canvas or password
  // field must not.
  const press = (on: Element, clientX: number) =>
    ["mousemove", "click"].map((name) => on.dispatchEvent(new MouseEvent(name, { clientX, bubbles: true })));
  press(heading!, 1111);
  for (const unseen of main!.querySelectorAll('canvas, [type="password"]')) press(unseen, 2222);
  await nextPart();

  const all = JSON.stringify(parts);
  expect(parts).toHaveLength(2);
  expect(all).not.toMatch(/Sam|2222/);
  for (const shown of ['"title"', "/images/cloud.svg", "color: red", '"text":"***"', "1111"]) {
    expect(all).toContain(shown);
  }
});

test("ends with the session of who was asked for, and tells whose it was", async () => {
  flagStore.flags = ASKED_FOR;
  document.body.append("first");
  // Mutations are reported in a microtask, so "first" is recorded before the visit changes.
  await Promise.resolve();
  startVisit();
  person = "person.2";
  // Ends the recording at once, so "second" is in no part, and "first" goes out under the visit in
  // which it was recorded.
  flagStore.flags = {};
  document.body.append("second");
  await nextPart();
  expect(parts.map(({ user }) => user.id)).toEqual(["person.1"]);

  flagStore.flags = ASKED_FOR;
  await nextPart();
  expect(parts.map(({ user }) => user.id)).toEqual(["person.1", "person.2"]);
  expect(wholePages()).toHaveLength(2);
});

test("keeps nothing while parts get lost, and begins anew with the next screen", async () => {
  flagStore.flags = ASKED_FOR;
  // This one answer replaces the function that fills `parts`, so the refused part isn't kept
  // there, and the recorder stops.
  deliver.mockResolvedValueOnce(false);
  await nextPart();
  document.body.append("unseen");
  await nextPart();
  expect(parts).toEqual([]);

  queryPreservingHistory.push("/next");
  await nextPart();
  expect(wholePages()).toHaveLength(1);
});
