/**
 * Children tap twice when they mean once, and many people double-click whatever they press. A second press in the same
 * place belongs to what the first one has hit. When something else lies there by then, because a menu has closed or a
 * dialog has opened, the press reaches nothing: no menu, dialog or player has to see to it.
 */

/** Slower presses are meant. */
export const SECOND_PRESS_MS = 500;
/** A child who taps ten times means one, too: what follows a dropped press so fast is dropped with it. */
const TAP_ON_MS = 250;
/** A finger that comes down elsewhere means what is there, a stroke for instance. */
const SAME_PLACE_PX = 40;

/** What moves along a bar under the finger belongs to the bar. */
const CONTROLS =
  "a, button, label, input, select, textarea, [role=button], [role=menuitem], [role=option], [data-touch-view]";

/** All that browsers make of a press. */
const PRESS_EVENTS = [
  "pointerdown",
  "touchstart",
  "mousedown",
  "pointerup",
  "touchend",
  "mouseup",
  "click",
  "dblclick",
];

const lastPress = {
  x: NaN,
  y: NaN,
  time: -Infinity,
  /** What it has hit. */
  control: undefined as Element | undefined,
  /** The same thing was pressed just before. */
  isSecond: false,
};
let isDropped = false;
let lastDrop = -Infinity;
let nextLook = 0;

/** For what each press turns on or off: whether the one at hand only repeats the last. */
export function isSecondPress(): boolean {
  return lastPress.isSecond;
}

/**
 * Keeps a second press from a button that stays in its place but means something else from now on, or from what comes
 * there after a while.
 */
export function dropSecondPress(): void {
  lastPress.control = undefined;
  if (!Number.isNaN(lastPress.x)) coverPlace(SECOND_PRESS_MS);
}

export function isElsewhere({ clientX, clientY }: Pick<PointerEvent, "clientX" | "clientY">): boolean {
  return !(Math.hypot(clientX - lastPress.x, clientY - lastPress.y) < SAME_PLACE_PX);
}

function isControlGone(): boolean {
  const { control, x, y } = lastPress;
  return !control?.isConnected || !control.contains(document.elementFromPoint(x, y));
}

function onPress(event: PointerEvent): void {
  const { clientX: x, clientY: y, timeStamp: time, target } = event;
  const isSoon = time - lastPress.time < SECOND_PRESS_MS || time - lastDrop < TAP_ON_MS;
  const isSecond = isSoon && !isElsewhere(event);
  isDropped = isSecond && isControlGone();
  if (isDropped) {
    lastDrop = time;
    return;
  }
  const hit = target as Element;
  const control = hit.closest(CONTROLS) ?? hit;
  const isRepeated = isSecond && control === lastPress.control;
  Object.assign(lastPress, { x, y, time, control, isSecond: isRepeated });
}

function onPressEnd(event: PointerEvent): void {
  cancelAnimationFrame(nextLook);
  // A stroke, or something that was moved, is no press.
  lastPress.time = isElsewhere(event) ? -Infinity : event.timeStamp;
  if (lastPress.time > 0) nextLook = requestAnimationFrame(coverWhatComes);
}

/** Whoever looks before pressing, as tests do, sees that the place is taken. */
function coverWhatComes(): void {
  const rest = lastPress.time + SECOND_PRESS_MS - performance.now();
  if (rest <= 0) return;
  if (isControlGone()) coverPlace(rest);
  else nextLook = requestAnimationFrame(coverWhatComes);
}

function coverPlace(milliseconds: number): void {
  const cover = document.createElement("div");
  Object.assign(cover.style, {
    position: "fixed",
    // Between two pixels, browsers would tell those who look otherwise than those who press.
    left: `${Math.round(lastPress.x) - SAME_PLACE_PX}px`,
    top: `${Math.round(lastPress.y) - SAME_PLACE_PX}px`,
    width: `${2 * SAME_PLACE_PX}px`,
    height: `${2 * SAME_PLACE_PX}px`,
    zIndex: "2147483647",
    userSelect: "none",
  });
  // The press changes nothing: what is open stays open, and what has the focus keeps it.
  cover.dataset.overlay = "";
  cover.addEventListener("mousedown", (event) => event.preventDefault());
  const end = performance.now() + milliseconds;
  const place = { clientX: lastPress.x, clientY: lastPress.y };
  const stayInFront = () => {
    // Whoever has pressed something else since then means what they press.
    if (performance.now() >= end || isElsewhere(place)) return cover.remove();
    // An open dialog lies over everything beside it, and takes along what it holds when it closes.
    const front = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document.body;
    if (cover.parentElement !== front) front.append(cover);
    requestAnimationFrame(stayInFront);
  };
  stayInFront();
}

function guard(event: Event): void {
  // Keys and scripts click without pressing.
  const isPress = event.isTrusted && (event.type !== "click" || (event as MouseEvent).detail > 0);
  if (!isPress) return;
  const isMain = event instanceof PointerEvent && event.isPrimary;
  if (isMain && event.type === "pointerdown") onPress(event);
  if (isDropped) {
    event.stopImmediatePropagation();
    // It couldn't be prevented: the browser may scroll.
    if (event.type !== "touchstart") event.preventDefault();
  } else if (isMain && event.type === "pointerup") {
    onPressEnd(event);
  }
}

globalThis.window?.addEventListener("keydown", () => (lastPress.isSecond = false), true);
// The finger scrolls: something else lies there after it.
globalThis.window?.addEventListener("pointercancel", () => (lastPress.time = -Infinity), true);
for (const type of PRESS_EVENTS) globalThis.window?.addEventListener(type, guard, true);
