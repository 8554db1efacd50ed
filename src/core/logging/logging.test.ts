/*
 * Checks logging from the thresholds and timers of a logger, through the formatting of data and
 * errors, to the reports that leave the page. One mock stands for the console and gets the name of
 * the called method as its first argument, and a map stands for local storage. Both are emptied
 * after each test. The connection for reports belongs to the module and can be handed over only
 * once, so a single test does that.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { formatLoggingData, getErrorStack } from "./log_format";
import { getAssetUploadLoggingKey } from "./log_keys";
import { reportLog, sendLogReportsWith } from "./log_reports";
import { Logger, type LogReporter } from "./logger";

const shown = vi.fn<(name: string, ...args: unknown[]) => void>();
const storage = new Map<string, string>();

beforeEach(() => {
  for (const name of ["error", "warn", "info", "log", "debug", "trace"] as const) {
    vi.spyOn(console, name).mockImplementation((...args) => shown(name, ...args));
  }
  // Answers null for an unknown key, as real storage does, so that the logger falls back on its
  // own level.
  vi.stubGlobal("localStorage", { getItem: (key: string) => storage.get(key) ?? null });
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
  shown.mockClear();
  storage.clear();
});

function logAll(logger: Logger): string[] {
  logger.error("e");
  logger.warn("w");
  logger.info("i");
  logger.log("l");
  logger.trace("t");
  // Holds all calls since the mock was last cleared, which is why tests clear it between two
  // loggers.
  return shown.mock.calls.map(([name]) => name);
}

test("a stored level changes what the console shows, never what is reported", () => {
  const reporter = vi.fn<LogReporter>();
  expect(logAll(new Logger({ reporter }))).toEqual(["error", "warn", "info"]);
  expect(reporter.mock.calls.map(([message]) => message)).toEqual(["e", "w"]);
  shown.mockClear();
  storage.set("log_level", "6");
  // The stored 6 shows all five messages although the option is 0. The reporter gets none of them,
  // so its count is still 2 at the end.
  expect(logAll(new Logger({ logLevel: 0, reportLevel: 0, reporter }))).toHaveLength(5);
  shown.mockClear();
  storage.set("log_level", "0");
  expect(logAll(new Logger())).toEqual([]);
  expect(reporter).toHaveBeenCalledTimes(2);
});

test("a timer can be ended through another logger, once", () => {
  vi.useFakeTimers();
  const reporter = vi.fn<LogReporter>();
  new Logger().time("upload");
  vi.advanceTimersByTime(250);
  const logger = new Logger({ reporter });
  logger.timeError("upload", { size: 1 });
  expect(reporter).toHaveBeenCalledExactlyOnceWith("upload", { size: 1 }, "error", 250);
  expect(logger.hasTimer("upload")).toBe(false);
  logger.timeError("upload");
  // Without prefix, data and time only the message is left for the console. The reporter isn't
  // called again.
  expect(shown).toHaveBeenLastCalledWith("error", "Timer 'upload' does not exist");
  expect(reporter).toHaveBeenCalledOnce();
});

const circular: Record<string, unknown> = {};
// JSON can't write an object that holds itself, so the whole record gives way to the fixed text.
circular.self = circular;

// Texts stay as they are, other members become indented JSON, and the elements of an array are
// named by their index. A lone number stays a number.
test.each([
  [
    { a: "text", b: [1], c: undefined },
    { a: "text", b: "[\n  1\n]", c: undefined },
  ],
  [["x", 2], { data_arg_0: "x", data_arg_1: "2" }],
  ["text", { data: "text" }],
  [7, { data: 7 }],
  [null, { data: "Failed to parse arguments." }],
  [circular, { data: "Failed to parse arguments." }],
])("%o is reported as %o", (data, expected) => {
  expect(formatLoggingData(data)).toEqual(expected);
});

test("errors keep their message and stack", async () => {
  // Somebody has opened a PDF before.
  await import("pdfjs-dist/legacy/build/pdf.mjs");
  const cause = new Error("no room");
  const error = new Error("lost", { cause });
  // Each error now holds the other. The formatter writes only the message of one that it has met
  // before, so this ends.
  cause.cause = error;
  expect(formatLoggingData({ error }).error).toMatch(/lost.*no room/);
  const typeError = new TypeError("lost");
  typeError.stack = "at here";
  expect(getErrorStack(typeError, "in Feed")).toBe(
    "TypeError:lost:\nIn Components:\nin Feed\nIn Functions:\nat here",
  );
  // An event has no name of its own here, so the text begins with its message. The stack comes
  // from the error that it carries.
  expect(getErrorStack({ message: "lost", filename: "a.js", lineno: 3, colno: 4, error: typeError })).toBe(
    "lost:\nIn file a.js\nOn line 3, column 4\nIn Functions:\nat here",
  );
});

test("reports wait for the connection, leave one by one, and drop known noise", async () => {
  vi.useFakeTimers();
  // Logged before there is a connection. The text is cut to 1000 characters, and the `msg` within
  // the data must give way to the message itself.
  reportLog("x".repeat(5000), { method: "GET", msg: "hidden" }, "error");
  reportLog("Script error", {}, "error");
  reportLog("second", undefined, "info", 0);
  const post = vi.fn<Parameters<typeof sendLogReportsWith>[0]>().mockResolvedValue({});
  sendLogReportsWith(post);
  // Advancing by nothing still lets waiting promises settle, which is enough for the first report
  // but not for the second.
  await vi.advanceTimersByTimeAsync(0);
  expect(post).toHaveBeenCalledOnce();
  expect(post.mock.calls[0]).toEqual([
    "/api/debug/log",
    expect.objectContaining({ msg: "x".repeat(1000), method: "GET", level: "error" }),
    { onlyNow: true },
  ]);
  await vi.advanceTimersByTimeAsync(500);
  expect(post.mock.lastCall?.[1]).toMatchObject({ msg: "second", elapsed_time: 0 });
  await vi.runAllTimersAsync();
  // Two of three: "Script error" was dropped before it could be queued.
  expect(post).toHaveBeenCalledTimes(2);
});

// An address on the phone is cut to what follows its last slash. Others keep their last 100
// characters, so of the data URL only the end of its 200 letters is left.
test.each([
  [undefined, "missing fileData"],
  [{}, "missing assetUrl"],
  [{ assetUrl: "file:///var/mobile/clip.mp4" }, "clip.mp4"],
  [{ assetUrl: `data:image/png;base64,${"A".repeat(200)}` }, "A".repeat(100)],
])("the upload of %o has a timer of its own", (asset, key) => {
  expect(getAssetUploadLoggingKey(asset)).toBe(`Hubkit Asset Upload - ${key}`);
});
