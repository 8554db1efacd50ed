// @vitest-environment jsdom
import { expect, test } from "vitest";
import { startVisit } from "../../core/api/exchange";
import { ask, tell } from "./ask";
import { dialogStack, openDialog } from "./open_dialog";

test("questions go with the screen that is left, news of its work stays", () => {
  void ask({ title: "Delete 1 Page?" });
  void ask({ title: "Exit Recording?", isOverWork: true });
  void tell({ title: "Your video is too long.", isOverWork: true });
  expect(dialogStack.open).toHaveLength(3);
  dialogStack.leave();
  expect(dialogStack.open).toHaveLength(1);
});

test("nobody is asked about what is on its way, but refused words come back", async () => {
  // The stack is shared by the whole module: what the test above leaves open would fail the empty
  // check, and would keep `putAside` waiting.
  for (const told of dialogStack.open) told.takeAway();
  const dialog = openDialog(() => null, { name: "group" });
  dialog.askWhile(() => true);
  // Being busy makes `holdsWork` false, so `leave` puts the dialog aside instead of asking.
  const refuse = dialog.beginWork();
  await dialog.leave();
  expect(dialogStack.open).toEqual([]);
  refuse();
  // Polled, as `putAside` pauses twice for 300 ms before it brings the dialog back.
  await expect.poll(() => dialogStack.open).toEqual([dialog]);
  // Nor does anybody who goes elsewhere take it along.
  dialog.beginWork();
  dialogStack.leave();
  expect([dialogStack.open, dialog.isTakenAway]).toEqual([[], false]);
});

test("refused words don't come back to whoever follows on the device", async () => {
  const dialog = openDialog(() => null, { name: "group" });
  dialog.askWhile(() => true);
  const refuse = dialog.beginWork();
  await dialog.leave();
  // Must follow `openDialog`, which starts watching the visit; the changed visit makes `putAside`
  // take the dialog away.
  startVisit();
  refuse();
  await expect.poll(() => dialog.isTakenAway).toBe(true);
});
