// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import { attachPullDown } from "./attach_pull_down";

/**
 * A plain Event with touches added is enough for the handlers, which read nothing else of a
 * finger. clientX stays 0, so no pull drifts sideways.
 */
function touch(element: Element, name: string, clientY = 0): Event {
  const event = new Event(name, { bubbles: true, cancelable: true });
  element.dispatchEvent(Object.assign(event, { touches: [{ clientX: 0, clientY }] }));
  return event;
}

test("a list hears fingers only where it can be pulled, so that it scrolls without asking", () => {
  const page = document.documentElement;
  const list = document.body.appendChild(document.createElement("div"));
  const onPulldown = vi.fn<() => void>();
  const hearing = vi.spyOn(list, "addEventListener");
  // The event is sent by hand after the position is set; the window hears it while capturing.
  const scrollTo = (top: number) => {
    page.scrollTop = top;
    document.dispatchEvent(new Event("scroll"));
  };
  // 20 is past the start of a pull, and 80 is past the default threshold of 60.
  const pull = () => {
    touch(list, "touchstart");
    touch(list, "touchmove", 20);
    touch(list, "touchmove", 80);
    touch(list, "touchend");
  };

  // Comes before attaching, which checks the position at once.
  scrollTo(300);
  const detach = attachPullDown(list, onPulldown);
  pull();
  expect(hearing).not.toHaveBeenCalled();

  scrollTo(0);
  pull();
  expect(onPulldown).toHaveBeenCalledTimes(1);

  detach();
  pull();
  expect(onPulldown).toHaveBeenCalledTimes(1);
});
