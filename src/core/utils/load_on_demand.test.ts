// @vitest-environment jsdom
import { afterEach, expect, test, vi } from "vitest";
import { fetchScriptsWhenIdle, scriptOnDemand } from "./load_on_demand";

afterEach(() => vi.restoreAllMocks());

test("scripts for later wait for the connection", async () => {
  const load = vi.fn<() => Promise<string>>(() => Promise.resolve("screen"));
  scriptOnDemand(load);
  const onLine = vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  const fetched = fetchScriptsWhenIdle();
  await new Promise((done) => setTimeout(done));
  expect(load).not.toHaveBeenCalled();
  onLine.mockReturnValue(true);
  window.dispatchEvent(new Event("online"));
  await fetched;
  expect(load).toHaveBeenCalledOnce();
});
