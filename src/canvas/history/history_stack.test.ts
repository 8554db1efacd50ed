/*
 * Checks the undo stack by pushing numbers onto it and walking back to see how far that goes.
 * Stacks are values, so both helpers reassign their own variable and the caller's stack remains
 * usable afterwards.
 */
import { describe, expect, it } from "vitest";
import { HistoryStack } from "./history_stack";

/**
 * Both ends are included, so 1 to 5 makes five pushes.
 */
function pushes(stack: HistoryStack<number>, from: number, to: number): HistoryStack<number> {
  for (let entry = from; entry <= to; entry += 1) stack = stack.push(entry);
  return stack;
}

function stepsBack(stack: HistoryStack<number>): { steps: number; reached: number | undefined } {
  let steps = 0;
  while (stack.canGoBackward()) {
    stack = stack.backward();
    steps += 1;
  }
  return { steps, reached: stack.current() };
}

describe("HistoryStack", () => {
  // The first entry is 0, so n pushes store n + 1 entries. From push 101 on the oldest are out of
  // reach but still stored. Push 200 drops the entries 0 to 99 and leaves 100 to 200, which is 101
  // entries.
  it.each([
    { newest: 3, steps: 3, reached: 0, length: 4 },
    { newest: 100, steps: 100, reached: 0, length: 101 },
    { newest: 101, steps: 100, reached: 1, length: 102 },
    { newest: 199, steps: 100, reached: 99, length: 200 },
    { newest: 200, steps: 100, reached: 100, length: 101 },
    { newest: 1000, steps: 100, reached: 900, length: 101 },
  ])("allows a hundred steps back after $newest pushes", ({ newest, steps, reached, length }) => {
    const stack = pushes(HistoryStack.fromElement(0, 100), 1, newest);
    expect(stack.current()).toBe(newest);
    expect(stack.length()).toBe(length);
    expect(stepsBack(stack)).toEqual({ steps, reached });
  });

  it("drops what could be redone once something new is done", () => {
    // Two steps back from 5 lead to 3. Pushing 9 there gives 0, 1, 2, 3, 9, hence four steps back.
    const stack = pushes(HistoryStack.fromElement(0, 100), 1, 5).backward().backward().push(9);
    expect(stack.canGoForward()).toBe(false);
    expect(stack.backward().current()).toBe(3);
    expect(stepsBack(stack).steps).toBe(4);
  });

  it("leaves earlier stacks as they were, whatever is pushed on them", () => {
    const first = HistoryStack.fromElement("a");
    const left = first.push("b");
    const right = first.push("c");
    expect([first.canGoForward(), left.current(), right.current()]).toEqual([false, "b", "c"]);
    expect(left.backward().forward().current()).toBe("b");
  });

  it("stays at its ends, also when it is empty", () => {
    const one = HistoryStack.fromElement("a", 100);
    expect([one.backward().current(), one.forward().current()]).toEqual(["a", "a"]);
    // Without entries the cursor is -1, and the first push has to bring it to 0.
    const none = HistoryStack.fromArray<string>([]);
    expect([none.backward().current(), none.isEmpty(), none.push("a").current()]).toEqual([
      undefined,
      true,
      "a",
    ]);
  });
});
