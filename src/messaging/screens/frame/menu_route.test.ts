// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { queryPreservingHistory } from "../../../core/routing/history";
import { openAbove, stepBack } from "./menu_route";

// The entry has no `isAbove` state, so `stepBack` replaces the address and doesn't leave the page.
// The class in the query has to survive that.
test("what a link has opened in a new tab can be closed", async () => {
  window.history.replaceState(null, "", "/c/conv.garden/item/item.bean?class=class.room-12");
  // `replaceState` tells nobody, so the history learns of the new address from this event.
  window.dispatchEvent(new Event("popstate"));
  await stepBack();
  expect(window.location.href).toMatch(/\/c\/conv\.garden\?class=class\.room-12$/);
});

test("a double click on what closes by a step back takes one step", async () => {
  const back = vi.spyOn(window.history, "back");
  queryPreservingHistory.push("/v/messages/one");
  openAbove("menu");
  // The second call comes while the first step is pending and gets the same promise.
  await Promise.all([stepBack(), stepBack()]);
  expect(window.location.pathname).toBe("/v/messages/one");
  expect(back).toHaveBeenCalledOnce();
  // The finished step has been forgotten, so this one goes back anew.
  await stepBack();
  expect(back).toHaveBeenCalledTimes(2);
});
