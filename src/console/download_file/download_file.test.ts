/*
 * Runs `DownloadFile` through its whole life: an export that succeeds, one that is refused, one
 * that fails midway, and one that is left early. The first two tests talk to the test page's
 * service, while the others replace `fetch` to decide what each request finds. Fake timers let the
 * tests move the polling on by hand, and the collected alerts and two mocked callbacks show how a
 * download ended.
 */
import { when } from "mobx";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestPage } from "../../core/store/test_page";
import { alerts } from "../../design/dialogs/test_alerts";
import { loadi18nNamespaces } from "../../strings";

const kivora = await startTestPage();
// `DownloadFile` then tells its messages to the `alerts` list. The modules below are imported
// dynamically so that they load only after the test page has started.
vi.mock("../../design/dialogs/ask", () => import("../../design/dialogs/test_alerts"));
const { openAccount } = await import("../../core/account/open_account");
const { DownloadFile } = await import("./download_file");

const onFileReady = vi.fn<(address?: string | null) => void>();
const onExit = vi.fn<(hasClosedMessage: boolean) => void>();

beforeAll(async () => {
  await loadi18nNamespaces();
  await openAccount({ authToken: kivora.as(DEMO.teacher).token, personId: DEMO.teacher });
});

beforeEach(() => {
  onFileReady.mockReset();
  onExit.mockReset();
  // Emptied in place, because the mocked module shares this very array.
  alerts.length = 0;
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Only these timers are faked; promises still settle by themselves, which `when` and the mocked
  // replies rely on.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "setTimeout", "clearTimeout"] });
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function startDownload(student = "person.felix") {
  // An empty string becomes `undefined`, so the request goes out without a student; the refusal
  // test uses this.
  const download = new DownloadFile({
    downloadUrl: "/api/export/download_journal_zip",
    downloadUrlParams: { class_id: DEMO.room12, student_id: student || undefined },
    onFileReady,
    onExit,
  });
  const stop = download.start();
  return { download, stop };
}

test("a journal is exported, and its file handed over", async () => {
  const { download } = startDownload();
  expect(download).toMatchObject({ isShown: true, progress: 0, canClose: false });
  await when(() => download.canClose);
  // The service packs a whole journal meanwhile.
  const wait = async () => {
    // Each attempt of the poll moves the fake clock on by a second, so the task is asked for again
    // until the export is done.
    await vi.advanceTimersByTimeAsync(1000);
    return onExit;
  };
  await expect.poll(wait).toHaveBeenCalledWith(false);
  expect(onFileReady).toHaveBeenCalledTimes(1);
  expect(download.isShown).toBe(false);
});

test("a refused export says why", async () => {
  startDownload("");
  await expect.poll(() => onExit).toHaveBeenCalledWith(false);
  expect(alerts.join()).toMatch("Something is missing.");
});

/** Answers like the service, at the moments that the test needs. */
function answerWith(task: object | undefined) {
  vi.spyOn(globalThis, "fetch").mockImplementation(async (address) => {
    if (address === "/api/deed/fate") return Response.json({ status: "OK", response: { fate: "never" } });
    if (!task) throw new TypeError("Failed to fetch");
    // The task's fields are given both at the top and under `task_info`, so one answer serves the
    // start, the polls and the change of mode. The interval of 2 matches the steps of 2000 ms in
    // the tests.
    const response = { task_info_id: "task.1", polling_interval: 2, ...task, task_info: task };
    return Response.json({ status: "OK", response });
  });
}

test("the bar follows the task, and stops with it", async () => {
  answerWith({});
  const { download } = startDownload();
  await when(() => download.progress === 10);
  answerWith({ status: "PROCESSING" });
  await vi.advanceTimersByTimeAsync(2000);
  expect(download.progress).toBe(60);
  answerWith({ status: "ERROR" });
  await vi.advanceTimersByTimeAsync(2000);
  expect(alerts.join()).toMatch("An error occurred while downloading your data.");
  expect(onExit).toHaveBeenCalledWith(false);
});

test.each([
  ["still runs", { status: "PROCESSING" }, "email", []],
  [
    "has just ended",
    { status: "SUCCEED", result: '{"download_url":"/files/a.zip"}' },
    "Download Starting",
    ["/files/a.zip"],
  ],
  ["has a broken result", { status: "SUCCEED", result: "<html>" }, "Something went wrong", []],
  ["can't be reached", undefined, "Something went wrong", []],
])("somebody leaves while the task %s", async (_, task, words, files) => {
  answerWith({});
  const { download, stop } = startDownload();
  await when(() => download.canClose);
  // Swapped only once the task has an id; with the clock standing still, no poll sees this answer
  // before `closeWindow` asks.
  answerWith(task);
  const closing = download.closeWindow();
  // Checked before anything is awaited: the window goes away at once, not when the service has
  // replied.
  expect(download.isShown).toBe(false);
  await vi.runAllTimersAsync();
  await closing;
  expect(alerts).toEqual([expect.stringContaining(words)]);
  // The calls' arguments in one list, so an empty list means that no file was handed over.
  expect(onFileReady.mock.calls.flat()).toEqual(files);
  stop();
});
