// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { WebEvents } from "./web_events";

// The handler is added twice but hears each event once: it maps to one listener, and
// addEventListener drops a repeat. The payload 0 is falsy, so the event comes in its place. What
// is raised on the document doesn't bubble up to the window.
test("hands on what an event carries, else the event", () => {
  const heard: unknown[] = [];
  const handler = (first: unknown) => heard.push(first);
  WebEvents.addListener("progress", handler);
  WebEvents.addListener("progress", handler);
  WebEvents.dispatch("progress", { share: 0.5 });
  WebEvents.dispatch("progress", 0);
  WebEvents.dispatch(document, "progress", "on another target");
  WebEvents.removeListener("progress", handler);
  WebEvents.dispatch("progress", "too late");
  expect(heard).toEqual([{ share: 0.5 }, expect.any(CustomEvent)]);
});

// A null ref turns the first two calls into nothing, and taking away a handler that was never
// added passes quietly.
test("waits for an element that is not there yet", () => {
  const handler = vi.fn<() => void>();
  WebEvents.addListener({ current: null }, "canvasLoaded", handler);
  WebEvents.dispatch({ current: null }, "canvasLoaded");
  WebEvents.removeListener(document, "canvasLoaded", handler);
  expect(handler).not.toHaveBeenCalled();
});

// Raised by hand, because postMessage would set the origin itself and deliver later.
test("hears messages of its own page only", () => {
  const heard: unknown[] = [];
  WebEvents.addListener("message", (message) => heard.push(message.data));
  for (const origin of ["https://elsewhere.example", location.origin]) {
    window.dispatchEvent(new MessageEvent("message", { data: origin, origin }));
  }
  expect(heard).toEqual([location.origin]);
});
