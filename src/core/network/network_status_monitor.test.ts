// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  createNetworkStatusMonitor,
  HttpPollingNetworkStatusMonitor,
  NavigatorOnlineNetworkStatusMonitor,
  NetworkStatus,
} from "./network_status_monitor";

const { ONLINE, OFFLINE } = NetworkStatus;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("polling tells changes alone, and looks twice as often while offline", async () => {
  const replies = [true, true, false, true];
  const times: number[] = [];
  const start = Date.now();
  const monitor = new HttpPollingNetworkStatusMonitor(500, async () => {
    times.push(Date.now() - start);
    if (!replies.shift()) throw new Error("No reply");
  });
  const heard: NetworkStatus[] = [];
  // Nothing has been found out yet, so the listener first hears from the check at 0. The second
  // success brings no news and isn't told.
  monitor.networkStatusEvents.subscribe((status) => heard.push(status));
  monitor.start();
  // A second start while running is ignored, or there would be two checks at 0.
  monitor.start();
  await vi.advanceTimersByTimeAsync(1400);
  monitor.stop();
  await vi.advanceTimersByTimeAsync(5000);
  expect(times).toEqual([0, 500, 1000, 1250]);
  expect(heard).toEqual([ONLINE, OFFLINE, ONLINE]);

  // Whoever subscribes late is handed the last status at once, even though the monitor has
  // stopped.
  const late = vi.fn<(status: NetworkStatus) => void>();
  monitor.networkStatusEvents.subscribe(late);
  expect(late).toHaveBeenCalledExactlyOnceWith(ONLINE);
});

test("a monitor that stops and starts again still asks one question at a time", async () => {
  const check = vi.fn<() => Promise<void>>(() => new Promise((done) => setTimeout(done, 100)));
  const monitor = new HttpPollingNetworkStatusMonitor(500, check);
  monitor.start();
  monitor.stop();
  monitor.start();
  await vi.advanceTimersByTimeAsync(1000);
  monitor.stop();
  // Both starts ask at 0. The first answer, at 100, belongs to a run that was cancelled and plans
  // nothing. The second plans the next check 500 later, at 600, whose answer at 700 puts the
  // following one at 1200, beyond the 1000 that pass here.
  expect(check).toHaveBeenCalledTimes(3);
});

test("without a flag the browser is believed", () => {
  vi.spyOn(console, "info").mockImplementation(() => {});
  const monitor = createNetworkStatusMonitor(() => undefined);
  expect(monitor).toBeInstanceOf(NavigatorOnlineNetworkStatusMonitor);
  // Started before anybody listens: the status is kept, and the subscriber below gets it as the
  // first ONLINE.
  monitor.start();
  const heard: NetworkStatus[] = [];
  const { unsubscribe } = monitor.networkStatusEvents.subscribe((status) => heard.push(status));
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  window.dispatchEvent(new Event("offline"));
  // Ends this subscription alone. The monitor still hears the second event but has nobody to tell.
  unsubscribe();
  window.dispatchEvent(new Event("offline"));
  expect(heard).toEqual([ONLINE, OFFLINE]);
});
