// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { stepBack } from "./menu_route";

test("a double click on what closes by a step back takes one step", async () => {
  const back = vi.spyOn(window.history, "back");
  window.history.pushState(null, "", "/v/messages/one");
  window.history.pushState(null, "", "/v/messages/one/menu");
  await Promise.all([stepBack(), stepBack()]);
  expect(window.location.pathname).toBe("/v/messages/one");
  expect(back).toHaveBeenCalledOnce();
  await stepBack();
  expect(back).toHaveBeenCalledTimes(2);
});
