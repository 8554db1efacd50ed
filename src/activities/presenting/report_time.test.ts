/*
 * Checks which activity the time is counted for, and when reports go out and stop. The requests,
 * the saving of an activity and the taking over of lesson copies are spied on, with answers set
 * here, so that their calls can be compared.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Activity } from "../../core/records/activity";
import { startTestConsole } from "../../console/test_console";
import type { Presented } from "../library/presentation";

await startTestConsole();
const { accountStore } = await import("../../core/account/account_store");
const { flagStore } = await import("../../core/flags/flag_store");
const { bookmarkActivity } = await import("../../console/data/activities");
const { writeLessonCopies } = await import("../library/lesson_copies");
const { post } = await import("../../core/api/request");
const { reportTime } = await import("./report_time");

const PATH = "/api/prompt/presentation/heartbeat";
/**
 * Holds only what reportTime reads in these tests; the cast stands for the rest. The type
 * "fullClass" matters, since other types report nothing.
 */
const present = (activity: Partial<Activity>) =>
  ({ type: "fullClass", activity: { prompt_id: "prompt.1", ...activity } }) as Presented;

// Vitest lifts these mocks above the imports, so the dynamic imports get the spied modules, too.
// With spy the real functions stay until a test gives them an answer.
vi.mock("../../core/api/request", { spy: true });
vi.mock("../library/lesson_copies", { spy: true });
vi.mock("../../console/data/activities", { spy: true });
vi.spyOn(flagStore, "value").mockReturnValue(true);
vi.spyOn(accountStore, "personId", "get").mockReturnValue("person.1");
const report = vi.mocked(post).mockResolvedValue({});
const save = vi.mocked(bookmarkActivity);
// Another file of the same worker may have sent something through it.
beforeEach(() => report.mockClear());

test("each minute in front of the class is reported, until the end", async () => {
  // The fake clock also moves Date.now, from which the durations are worked out.
  vi.useFakeTimers();
  const end = reportTime(present({ author_id: "person.1" }));
  // 150 seconds hold the first report and the ticks at 60 and 120. The same span after the end
  // shows that the interval was cleared. The async variant lets the promise before the first
  // report settle.
  await vi.advanceTimersByTimeAsync(150_000);
  end();
  await vi.advanceTimersByTimeAsync(150_000);
  expect(report.mock.calls).toEqual(
    [0, 60, 120].map((duration) => [PATH, { prompt_id: "prompt.1", duration }, { onlyNow: true }]),
  );
  expect(save).not.toHaveBeenCalled();
  vi.useRealTimers();
});

test("the time of an activity in a lesson counts for the teacher's copy of it", async () => {
  const duplicatedActivity = { prompt_id: "own.lesson", contained_prompt_ids: ["own.0", "own.1"] };
  save.mockResolvedValue({ duplicatedActivity } as Awaited<ReturnType<typeof bookmarkActivity>>);
  const takeCopies = vi.mocked(writeLessonCopies).mockReturnValue("own.1");
  // Without an audience of its own the activity counts as part of "lesson", so the lesson is what
  // gets saved.
  const end = reportTime(present({ container_prompt_id: "lesson" }));
  const isOwns = expect.objectContaining({ prompt_id: "own.1" });
  await expect.poll(() => report).toHaveBeenCalledWith(PATH, isOwns, { onlyNow: true });
  end();
  expect(save).toHaveBeenCalledWith("lesson");
  expect(takeCopies).toHaveBeenCalledWith(duplicatedActivity, "prompt.1");
});
