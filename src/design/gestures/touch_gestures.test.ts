/*
 * Plays touches through the gesture handlers without a DOM and counts how often onGesture is
 * called. Each row of the table is one finger's way from the origin, sent as a start, its moves
 * and an end. The last test covers what breaks a swipe off from outside.
 */
import { expect, test, vi } from "vitest";
import { createGestureHandlers, isSwipeLeft, isSwipeRight } from "./touch_gestures";

type Point = [x: number, y: number];

/**
 * The handlers only read the touches and call preventDefault, so a plain object will do. Without
 * fingers it stands for the lift.
 */
function touch(...fingers: Point[]): TouchEvent {
  const touches = fingers.map(([clientX, clientY]) => ({ clientX, clientY }));
  return { touches, preventDefault: vi.fn<() => void>() } as unknown as TouchEvent;
}

const right = [createGestureHandlers, isSwipeRight] as const;
const left = [createGestureHandlers, isSwipeLeft] as const;

// At 10 px the drift may be 10 × 0.7 = 7 px. With 8 the move fails and the gesture is forgotten,
// so reaching 40 later doesn't bring it back.
test.for<[string, typeof right, Point[], boolean]>([
  ["10 px count", right, [[10, 0]], true],
  ["9 px don't", right, [[9, 0]], false],
  [
    "the way counts from the start",
    right,
    [
      [6, 0],
      [12, 4],
    ],
    true,
  ],
  ["a drift of 0.7 is the most", right, [[10, 7]], true],
  [
    "more drift drops the swipe for good",
    right,
    [
      [10, 8],
      [40, 0],
    ],
    false,
  ],
  [
    "one step back drops it",
    right,
    [
      [30, 0],
      [29, 0],
      [60, 0],
    ],
    false,
  ],
  ["left", left, [[-12, 3]], true],
  ["right is not left", left, [[12, 0]], false],
])("%s", ([, [create, isValid], way, isSwipe]) => {
  const onGesture = vi.fn<() => void>();
  const handlers = create({ onGesture, isValid });
  handlers.touchstart(touch([0, 0]));
  for (const point of way) handlers.touchmove(touch(point));
  handlers.touchend(touch());
  expect(onGesture).toHaveBeenCalledTimes(isSwipe ? 1 : 0);
});

test("a second finger and a cancelled touch drop the swipe; its own moves don't scroll the page", () => {
  const onGesture = vi.fn<() => void>();
  const handlers = createGestureHandlers({ onGesture, isValid: isSwipeRight });
  const move = touch([20, 0]);

  handlers.touchstart(touch([0, 0]));
  handlers.touchmove(move);
  handlers.touchmove(touch([30, 0], [50, 50]));
  handlers.touchend(touch());
  handlers.touchstart(touch([0, 0]));
  handlers.touchmove(touch([20, 0]));
  // Drops the gesture, so the touchend after it finds none to finish.
  handlers.touchcancel(touch());
  handlers.touchend(touch());

  expect(move.preventDefault).toHaveBeenCalled();
  expect(onGesture).not.toHaveBeenCalled();
});
