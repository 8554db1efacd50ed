// @vitest-environment jsdom
import { act, createElement, Suspense } from "react";
import { createRoot } from "react-dom/client";
import { renderToStaticMarkup } from "react-dom/server";
import { afterEach, expect, test, vi } from "vitest";
import { fetchScriptsWhenIdle, lazyComponent, lazyOr, loadOnDemand, scriptOnDemand } from "./load_on_demand";

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const lost = () => Promise.reject(new Error("lost"));

test("a script is asked for again for some seconds, and at once when the line is back", async () => {
  vi.useFakeTimers();
  const load = vi.fn<() => Promise<string>>(lost);
  const script = loadOnDemand(load);
  // The pauses put the tries at 0, 250, 750, 1750 and 3750 ms, so the last pause of 4000 ms is
  // under way here. No timer is moved on after this, so it is the "online" event that brings the
  // next try.
  await vi.advanceTimersByTimeAsync(4000);
  load.mockResolvedValue("screen");
  window.dispatchEvent(new Event("online"));
  expect(await script).toBe("screen");

  // The timers must run while the script is awaited, or its pauses would never end.
  const [never] = await Promise.allSettled([loadOnDemand(lost), vi.runAllTimersAsync()]);
  expect(never.status).toBe("rejected");
});

test("scripts for later wait for the connection", async () => {
  const load = vi.fn<() => Promise<string>>(() => Promise.resolve("screen"));
  scriptOnDemand(load);
  const onLine = vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  // Never returns, so it can't be awaited. It goes on into the last part of this test.
  void fetchScriptsWhenIdle();
  await new Promise((done) => setTimeout(done));
  expect(load).not.toHaveBeenCalled();
  onLine.mockReturnValue(true);
  window.dispatchEvent(new Event("online"));
  await expect.poll(() => load).toHaveBeenCalledOnce();

  // The editor, which runs only when it is needed, has parts of its own.
  const later = vi.fn<() => Promise<string>>(() => Promise.resolve("panel"));
  // With nothing left to fetch, the loop sleeps until an announcement wakes it.
  scriptOnDemand(later);
  await expect.poll(() => later).toHaveBeenCalledOnce();
});

test("a component whose script is here is drawn at once, without what stands in for it", async () => {
  const Screen = lazyComponent(() => Promise.resolve({ default: () => "the screen" }));
  const draw = () =>
    renderToStaticMarkup(createElement(Suspense, { fallback: "waiting" }, createElement(Screen)));
  // The first drawing finds no script and suspends. fetch() then stores the component itself,
  // which the next drawing uses without a lazy wrapper.
  expect(draw()).toContain("waiting");
  await Screen.fetch();
  expect(draw()).toBe("the screen");
});

test("a menu whose script is out of reach is a simpler one, until somebody opens it anew", async () => {
  vi.stubGlobal("IS_REACT_ACT_ENVIRONMENT", true);
  const load = vi.fn<() => Promise<{ default: () => string }>>(lost);
  const Menu = lazyOr(load, () => "the simple menu");
  // Each call makes a new root, because a menu on show keeps the component it began with.
  const open = async () => {
    const page = document.createElement("main");
    await act(async () => createRoot(page).render(createElement(Menu)));
    return page.textContent;
  };
  expect(await open()).toBe("the simple menu");
  // The failure has already put a fresh lazy component in place for the next menu, which calls
  // `load` again.
  load.mockResolvedValue({ default: () => "the menu" });
  expect(await open()).toBe("the menu");
  // One call for each opening: the simple menu doesn't ask again while it is on show.
  expect(load).toHaveBeenCalledTimes(2);
});
