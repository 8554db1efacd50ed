/*
 * Shows with a faked clock that a chosen range outlives its ClassProgress until the day changes.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { startTestConsole } from "../../console/test_console";

await startTestConsole();
const { ClassProgress } = await import("./class_progress");

test("chosen dates hold for a day: a tab that stayed open begins the next one with the week that is on", () => {
  const open = () => new ClassProgress("class.1");
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 15), toFake: ["Date"] });
  onTestFinished(() => void vi.useRealTimers());
  const lastWeek = { start: "2026-03-01", end: "2026-03-07" };
  open().setRange(lastWeek);
  expect(open().range).toEqual(lastWeek);
  vi.setSystemTime(new Date(2026, 2, 11, 8));
  // March 11, 2026 is a Wednesday, so weekOf goes back to Sunday the 8th and on to Saturday the
  // 14th.
  expect(open().range).toEqual({ start: "2026-03-08", end: "2026-03-14" });
});
