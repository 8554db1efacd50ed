// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { loggingService } from "../../core/logging/logging_service";
import { alerts } from "../../design/dialogs/test_alerts";
import { showMediaStartErrorAlert } from "./media_start_error_alert";
import type { RecordingDevice } from "./recording_device";
import { RecordingSession } from "./recording_session";

// Replaces the dialogs for the session too, so that a test can read in `alerts` what would have
// been shown.
vi.mock("../../design/dialogs/ask", () => import("../../design/dialogs/test_alerts"));
// With spy the real exports stay, among them ALERT_HANDLED, which the session compares with the
// error's message.
vi.mock("./media_start_error_alert", { spy: true });
const startAlert = vi.mocked(showMediaStartErrorAlert);

beforeEach(() => {
  vi.useFakeTimers();
  // The alert resolves at once, so no test waits for somebody to close it.
  startAlert.mockReset().mockResolvedValue(undefined);
  vi.spyOn(loggingService, "error").mockImplementation(() => {});
  // Emptied in place, because the mocked dialogs fill this same array.
  alerts.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A device whose permission the test gives. */
function setUp(failing: Partial<RecordingDevice<string>> = {}) {
  // One list for device steps, states and callbacks, so that a test can check their order among
  // each other.
  const calls: string[] = [];
  // Does nothing until `prepare` has been called, which puts its own resolve here.
  let allow = () => {};
  const step = (name: string) => async () => void calls.push(name);
  const device: RecordingDevice<string> = {
    isSupported: async () => true,
    prepare: () => new Promise((resolve) => (allow = resolve)),
    start: step("start"),
    pause: step("pause"),
    resume: step("resume"),
    // Leaves no entry itself; the recording shows up through `onRecorded`.
    stop: async () => "recording",
    cancel: step("cancel"),
    ...failing,
  };
  const session = new RecordingSession(device, {
    name: "Test",
    devices: { audio: true },
    maxTimeMs: 5000,
    showUnsupportedAlert: step("unsupported"),
    onRecorded: (recording, elapsed) => calls.push(`${recording} of ${elapsed} ms`),
    onGivenUp: () => calls.push("given up"),
    // States are logged before the device acts on them, hence "PAUSED" before "pause".
    onStateChanged: ({ _status }) => calls.push(_status),
  });
  const run = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
  const record = async () => {
    // Awaiting the start here would hang, since it waits for the permission given below. The first
    // run(0) lets `isSupported` finish, so that `prepare` has been called by then.
    void session.start();
    await run(0);
    allow();
    await run(0);
  };
  // Wrapped so that it reads the variable when called. Handing over `allow` itself would give the
  // empty function from the beginning.
  return { session, calls, device, run, record, allow: () => allow() };
}

test.each(["stop", "cancel"] as const)(
  "%s while the permission is asked for ends it for good",
  async (end) => {
    const { session, calls, run, allow } = setUp();
    void session.start();
    await run(0);
    void session[end]();
    // Checked without letting time pass: breaking off has to happen at once, not after the
    // permission.
    expect(calls).toEqual(["STARTING", "cancel", "OFF", "given up"]);
    // The late permission lets the start go on, but its signal is aborted, so nothing more is
    // logged.
    allow();
    await run(0);
    expect(calls).toHaveLength(4);
  },
);

test("pauses don't count, and the limit ends it like Done", async () => {
  const { session, calls, run, record } = setUp();
  await record();
  await run(2500);
  await session.pause();
  await run(60_000);
  expect(session.elapsedTimeMs).toBe(2500);
  await session.resume();
  // 2500 + 3000 ms is more than the limit of 5000, and the recording is handed over with exactly
  // 5000. The minute of pause adds nothing.
  await run(3000);
  expect(calls).toEqual([
    "STARTING",
    "start",
    "RECORDING",
    "PAUSED",
    "pause",
    "RECORDING",
    "resume",
    "STOPPING",
    "recording of 5000 ms",
    "OFF",
  ]);
});

test("after a pause nothing counts until the device hears again, nor while it rests once more", async () => {
  const resume = () => new Promise<void>((resolve) => void setTimeout(resolve, 2000));
  const { session, run, record } = setUp({ resume });
  await record();
  await run(1000);
  await session.pause();
  void session.resume();
  // These two seconds pass while the device is resuming. Only the second before the pause and the
  // one after this count, which makes 2000.
  await run(2000);
  await run(1000);
  expect(session.elapsedTimeMs).toBe(2000);
  // The three steps queue up. The resume ends after 2 of the 10 seconds and starts the clock, and
  // the last pause must stop it again when its turn comes.
  void session.pause();
  void session.resume();
  void session.pause();
  await run(10_000);
  expect(session.elapsedTimeMs).toBe(2000);
});

test("a device that doesn't go on after a pause keeps what it has", async () => {
  const failure = new DOMException("In use", "NotReadableError");
  const { session, calls, run, record } = setUp({ resume: () => Promise.reject(failure) });
  await record();
  await run(900);
  await session.pause();
  // Doesn't reject: the session reports the failure itself and goes back to paused.
  await session.resume();
  expect(startAlert).toHaveBeenCalledWith(failure, { audio: true });
  expect(session.state._status).toBe("PAUSED");
  await session.stop();
  expect(calls).toContain("recording of 900 ms");
});

test.each([
  ["fails", () => Promise.reject(new Error("No memory"))],
  ["gives nothing", async () => undefined],
])("a stop that %s says so and leaves everything off", async (_, stop) => {
  // Both cases end alike, because the session turns a missing recording into an error.
  const { session, calls, record } = setUp({ stop });
  await record();
  await session.stop();
  expect(alerts).toEqual(["Sorry, something went wrong."]);
  expect(calls.slice(-4)).toEqual(["STOPPING", "cancel", "OFF", "given up"]);
});

test("a device that breaks off hands over what it has", async () => {
  const { calls, device, run, record } = setUp();
  await record();
  await run(1000);
  // The session put this handler on the device when it was constructed.
  device.onInterrupted!();
  await run(0);
  expect(calls.slice(-3)).toEqual(["STOPPING", "recording of 1000 ms", "OFF"]);
});

test.each([
  ["shown", new DOMException("", "NotAllowedError"), 1],
  ["not shown twice", new Error("alertHandled"), 0],
])("an error at the start is %s", async (_, error, alerts) => {
  // The number `alerts` hides the imported list of that name in this test. Shown or not, the
  // session must end up off.
  const { session, run } = setUp({ prepare: () => Promise.reject(error) });
  void session.start();
  await run(0);
  expect(startAlert).toHaveBeenCalledTimes(alerts);
  expect(session.state.isOff()).toBe(true);
});
