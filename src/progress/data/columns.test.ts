/*
 * Runs RangeColumns.load against scripted pages to show when it goes on, pauses and stops. Fake
 * timers let the pauses pass without real waiting. The request mocks choose their page by
 * startKey, so the columns that pile up show which keys were asked for.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { BackendError } from "../../core/api/api_error";
import { alerts } from "../../design/dialogs/test_alerts";
import { RangeColumns, type PageRequest } from "./columns";

vi.mock("../../design/dialogs/ask", () => import("../../design/dialogs/test_alerts"));

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const week = { start: "2026-03-01", end: "2026-03-07" };
const refusal = new BackendError({ error_title: "Not now" });

test("a failed page leaves the others, is told once, and is tried again after growing pauses", async () => {
  let isDown = true;
  const request = vi.fn<PageRequest<string>>(async (_range, _classId, startKey?: string) => {
    if (startKey && isDown) throw refusal;
    return startKey ? { columns: ["c"] } : { columns: ["a", "b"], nextKey: "2" };
  });
  const range = new RangeColumns<string>(week, "class.1", request);
  void range.load(() => true);
  await vi.advanceTimersByTimeAsync(14_000);
  // Three calls: the first page, the second one failing, and its first retry failing too, which
  // adds no alert.
  expect([range.columns, range.isComplete, request.mock.calls.length]).toEqual([["a", "b"], false, 3]);
  expect(alerts).toEqual(["Not now"]);

  // Another choice of the teacher doesn't wait for the pause.
  isDown = false;
  // This call only aborts the pause and returns; the loop of the first load is still running and
  // fetches the last page.
  void range.load(() => true);
  await vi.advanceTimersByTimeAsync(0);
  expect([range.columns, range.isComplete]).toEqual([["a", "b", "c"], true]);
});

test("pages come only while somebody looks at the range, and go on when they come back", async () => {
  let isWanted = true;
  const request = vi.fn<PageRequest<string>>(async (_range, _classId, startKey = "0") => {
    // Wanting ends while page 1 is under way, yet that page is kept: load asks isWanted before a
    // request, not between a reply and storing it.
    isWanted = startKey !== "1";
    return { columns: [startKey], nextKey: startKey === "3" ? undefined : String(Number(startKey) + 1) };
  });
  const range = new RangeColumns<string>(week, "class.1", request);
  await range.load(() => isWanted);
  expect(range.columns).toEqual(["0", "1"]);
  isWanted = true;
  await range.load(() => true);
  expect(range.columns).toEqual(["0", "1", "2", "3"]);
});
