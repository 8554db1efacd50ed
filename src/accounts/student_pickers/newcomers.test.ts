// @vitest-environment jsdom
import { expect, test, vi } from "vitest";
import type { StudentRecord } from "../../core/records/class_info";
import { Loaded } from "../../core/store/loaded";
import { Deferred } from "../../core/utils/deferred";
import { takeInNewcomers } from "./newcomers";

/**
 * The first letter is the id: "Ben" and "Benjamin" are both person B, under two names.
 */
const people = (...names: string[]) =>
  names.map((display_name) => ({ person_id: display_name[0], display_name }) as StudentRecord);

test("newcomers stand behind the others, who stay as they are; a new question waits for the last reply", async () => {
  vi.useFakeTimers();
  const students = new Loaded(async () => people("Ben", "Cleo"));
  const replies: Deferred<StudentRecord[]>[] = [];
  // `push` answers the new length, so minus 1 it is the index of the reply just added. The test
  // settles each reply by hand.
  const ask = vi.fn<() => Promise<StudentRecord[]>>(() => replies[replies.push(new Deferred()) - 1]!.promise);
  const beforeGrowth = vi.fn<() => void>();
  const end = new AbortController();
  void takeInNewcomers({ students, ask, beforeGrowth, signal: end.signal });
  const isHidden = vi.spyOn(document, "hidden", "get").mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(0);

  isHidden.mockReturnValue(false);
  // Three pauses would fit into this minute, but the first reply is still open, so there is one
  // question.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledTimes(1);
  replies[0]!.reject(new Error("Lost"));
  await vi.advanceTimersByTimeAsync(20_000);
  replies[1]!.resolve(people("Ana", "Benjamin", "Dan"));
  await vi.advanceTimersByTimeAsync(20_000);
  // Benjamin has the id of Ben, so he isn't added and the old name stays.
  expect(students.value!.map(({ display_name }) => display_name)).toEqual(["Ben", "Cleo", "Ana", "Dan"]);

  // Whoever has picked their name waits for nobody.
  end.abort();
  // The third question was already open when the signal ended, and its reply is dropped: still
  // four names.
  replies[2]!.resolve(people("Eve"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect([students.value!.length, ask.mock.calls.length, beforeGrowth.mock.calls.length]).toEqual([4, 3, 1]);
  vi.useRealTimers();
});
