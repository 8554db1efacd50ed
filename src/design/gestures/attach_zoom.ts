/**
 * Turns pinches, double taps, double clicks and the wheel with Ctrl into a scale from 1 to 3, and
 * drags into an offset, both written to the content as one transform. The handlers share the
 * scale, the offset and the last point; zooming and panning change them and then draw, which keeps
 * the content over the box. At scale 1 a single finger is left to the page, so that it can scroll.
 */
const LARGEST = 3;
const DOUBLE_TAP_SCALE = 2;
/** Within this time and distance a second tap belongs to the first. */
const DOUBLE_TAP_TIME = 300;
const DOUBLE_TAP_DISTANCE = 30;

interface Point {
  clientX: number;
  clientY: number;
}

/** Buttons and players: two presses there don't mean the page. */
const CONTROLS = "button, :has(> :is(audio, video))";
/** Follows a finger or the mouse by itself. */
const BARS = "[data-touch-view]";

/** Enlarges the content inside its box, and moves it while it is enlarged, never beyond the box. */
export function attachZoom(
  box: HTMLElement,
  content: HTMLElement,
  onZoomed: (isZoomed: boolean) => void,
): () => void {
  let scale = 1;
  let x = 0;
  let y = 0;
  let last: Point | undefined;
  // Zero means fewer than two fingers, so there is nothing to compare with.
  let lastSpread = 0;
  let lastTap: (Point & { time: number }) | undefined;

  // A match that surrounds the content doesn't count, and without a match contains(null) is false.
  const isOn = ({ target }: Event, what: string) => content.contains((target as Element).closest(what));
  const draw = () => {
    // In a box 400 wide, scale 2 allows x from -400 to 0. At scale 1 both limits are 0, which
    // brings the content home.
    x = Math.min(0, Math.max(x, box.clientWidth * (1 - scale)));
    y = Math.min(0, Math.max(y, box.clientHeight * (1 - scale)));
    content.style.transform = scale === 1 ? "" : `translate(${x}px, ${y}px) scale(${scale})`;
  };
  /** The place under the fingers stays under them. */
  const zoomTo = (wanted: number, { clientX, clientY }: Point) => {
    const next = Math.min(LARGEST, Math.max(1, wanted));
    const { left, top } = box.getBoundingClientRect();
    const growth = next / scale;
    // Counts on a transform origin at the top left. From scale 1 to 2 with the finger 100 from the
    // edge, x becomes 100 - 100 * 2 = -100, and the point at 100 is drawn at -100 + 200 = 100
    // again.
    x = clientX - left - (clientX - left - x) * growth;
    y = clientY - top - (clientY - top - y) * growth;
    const wasZoomed = scale > 1;
    scale = next;
    draw();
    // Reports just the passage from or to scale 1, not each step between.
    if (scale > 1 !== wasZoomed) onZoomed(!wasZoomed);
  };
  const pan = (to: Point) => {
    if (last) {
      x += to.clientX - last.clientX;
      y += to.clientY - last.clientY;
      draw();
    }
    last = to;
  };
  const toggle = (at: Point) => zoomTo(scale === 1 ? DOUBLE_TAP_SCALE : 1, at);

  const onTouchStart = ({ touches }: TouchEvent) => {
    last = middleOf(touches);
    lastSpread = spreadOf(touches);
    // A second finger makes it a pinch, so an earlier tap must not pair with what follows.
    if (touches.length > 1) lastTap = undefined;
  };
  const onTouchMove = (event: TouchEvent) => {
    const { touches } = event;
    if (touches.length === 1 && (scale === 1 || isOn(event, BARS))) return;
    if (event.cancelable) event.preventDefault();
    const middle = middleOf(touches);
    const spread = spreadOf(touches);
    // Fingers that go from 100 to 150 apart enlarge by half. The pan below then adds the way their
    // middle has moved.
    if (lastSpread && spread) zoomTo((scale * spread) / lastSpread, middle);
    lastSpread = spread;
    pan(middle);
  };
  const onTouchEnd = (event: TouchEvent) => {
    const isLastFinger = event.touches.length === 0;
    // The finger that stays becomes the new starting point; otherwise the content would jump by
    // the distance from the old middle.
    last = isLastFinger ? undefined : middleOf(event.touches);
    lastSpread = spreadOf(event.touches);
    if (!isLastFinger || isOn(event, CONTROLS)) return;
    const { clientX, clientY } = event.changedTouches[0]!;
    const tap = { clientX, clientY, time: event.timeStamp };
    if (
      lastTap &&
      tap.time - lastTap.time < DOUBLE_TAP_TIME &&
      distance(tap, lastTap) < DOUBLE_TAP_DISTANCE
    ) {
      // The browser would report the same as a double click.
      event.preventDefault();
      // Forgotten, so that a third tap starts a new pair.
      lastTap = undefined;
      toggle(tap);
    } else {
      lastTap = tap;
    }
  };

  const onDoubleClick = (event: MouseEvent) => {
    if (!isOn(event, CONTROLS)) toggle(event);
  };
  const onMouseDown = (event: MouseEvent) => {
    if (scale === 1 || event.button !== 0 || isOn(event, BARS)) return;
    // Pictures would be dragged out of the page.
    event.preventDefault();
    last = event;
  };
  const onMouseMove = (event: MouseEvent) => {
    // No button is down if it was let go where the page couldn't hear it.
    if (last && event.buttons) pan(event);
  };
  const onMouseUp = () => {
    last = undefined;
  };
  /** Trackpads tell of two fingers as a wheel with Ctrl. */
  const onWheel = (event: WheelEvent) => {
    if (!event.ctrlKey) return;
    event.preventDefault();
    // The exponent makes equal turns in opposite directions cancel out, as long as no limit is
    // hit.
    zoomTo(scale * Math.exp(-event.deltaY / 100), event);
  };

  const listeners = new AbortController();
  // Not passive, since the handlers call preventDefault.
  const listening = { passive: false, signal: listeners.signal };
  box.addEventListener("touchstart", onTouchStart, listening);
  box.addEventListener("touchmove", onTouchMove, listening);
  box.addEventListener("touchend", onTouchEnd, listening);
  box.addEventListener("touchcancel", onMouseUp, listening);
  box.addEventListener("dblclick", onDoubleClick, listening);
  box.addEventListener("wheel", onWheel, listening);
  box.addEventListener("mousedown", onMouseDown, listening);
  // On the document, so that a drag goes on outside the box.
  document.addEventListener("mousemove", onMouseMove, listening);
  document.addEventListener("mouseup", onMouseUp, listening);
  // A turned phone has another box.
  const observer = new ResizeObserver(draw);
  observer.observe(box);
  return () => {
    listeners.abort();
    observer.disconnect();
  };
}

/**
 * Needs at least one touch: an empty list would give NaN.
 */
function middleOf(touches: TouchList): Point {
  const points = [...touches];
  return {
    clientX: points.reduce((sum, { clientX }) => sum + clientX, 0) / points.length,
    clientY: points.reduce((sum, { clientY }) => sum + clientY, 0) / points.length,
  };
}

function spreadOf({ 0: first, 1: second }: TouchList): number {
  return first && second ? distance(first, second) : 0;
}

function distance(a: Point, b: Point): number {
  return Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);
}
