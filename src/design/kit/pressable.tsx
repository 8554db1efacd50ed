/*
 * Turns touch, mouse and keyboard into one `onPress`, and into one state that picks the style and
 * is handed to function children. A touch is measured from start to end, a mouse press arrives as
 * a click, and Enter or Space as a key going down; all meet in `press`. The state is derived on
 * each drawing from the disabled flags, `isActive` and `isHovered`. Hovering begins only while the
 * shared `hoverGate` allows it.
 */
import {
  useEffect,
  useRef,
  useState,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type TouchEvent,
} from "react";
import { useEventTracking } from "../../core/tracking/tracking_context";
import { joinClasses } from "../core/join_classes";
import type { StyleProp } from "../layout/style_sheet";
import type { TestID } from "../layout/test_id";
import { View, type ViewProps } from "../layout/view";
import { hoverGate } from "./hover_gate";
import styles from "./pressable.module.css";

export type InteractionState = "disabled" | "looksDisabledButPressable" | "active" | "hover" | "inactive";

export type PressEvent = MouseEvent<HTMLElement> | TouchEvent<HTMLElement> | KeyboardEvent<HTMLElement>;

type Handler = (event: PressEvent) => void;

export interface PressableProps extends Omit<ViewProps, "children"> {
  testID: TestID;
  activeStyle?: StyleProp;
  hoverStyle?: StyleProp;
  disabledStyle?: StyleProp;
  isDisabled?: boolean;
  looksDisabledButPressable?: boolean;
  onPress: Handler;
  onHoverStart?: Handler;
  onHoverEnd?: Handler;
  /**
   * Can run many times during one hover, since `mouseover` also bubbles up from the children.
   */
  onHoverOver?: Handler;
  /** How far outside it a press still counts. */
  hitSlop?: { top?: number; right?: number; bottom?: number; left?: number };
  /** False takes it out of the order in which Tab goes. */
  focusable?: boolean;
  /** Records this event on each press. */
  instrument?: string;
  eventProperties?: Record<string, unknown>;
  children?: ReactNode | ((state: InteractionState) => ReactNode);
}

/** A finger that went further than this was dragging. */
const LONGEST_TAP = 25;

/**
 * Everything of the kit that one presses, among strokes that fingers draw: it knows taps from drags, and a finger from a
 * mouse. Everywhere else the buttons of `core` do.
 */
export function Pressable({
  style,
  activeStyle,
  hoverStyle,
  disabledStyle,
  isDisabled = false,
  looksDisabledButPressable = false,
  onPress,
  onHoverStart,
  onHoverEnd,
  onHoverOver,
  hitSlop,
  focusable = true,
  instrument,
  eventProperties,
  accessibilityRole = "button",
  className,
  children,
  ...props
}: PressableProps) {
  const { trackEvent } = useEventTracking();
  const [isActive, setActive] = useState(false);
  const [isHovered, setHovered] = useState(false);
  const touchStart = useRef<{ x: number; y: number }>(undefined);

  // `register` returns its own undoing, which the effect passes on as cleanup.
  useEffect(() => hoverGate.register(), []);

  const press: Handler = (event) => {
    onPress(event);
    if (instrument) trackEvent(instrument, eventProperties);
  };

  const pressHandlers = {
    onTouchStart(event: TouchEvent<HTMLElement>) {
      const { pageX, pageY } = event.changedTouches[0];
      touchStart.current = { x: pageX, y: pageY };
      setActive(true);
    },
    onTouchEnd(event: TouchEvent<HTMLElement>) {
      setActive(false);
      // Else the browser's late click would hit what lies under a dialog that this press closes.
      event.preventDefault();
      const start = touchStart.current;
      touchStart.current = undefined;
      const end = event.changedTouches[0];
      // The longer of the two axes counts: 20 across and 24 down make 24, a tap, while 26 across
      // is a drag. Without a known start the way is infinite, so nothing is pressed.
      const way = start ? Math.max(Math.abs(end.pageX - start.x), Math.abs(end.pageY - start.y)) : Infinity;
      if (way <= LONGEST_TAP) press(event);
    },
    onTouchCancel() {
      touchStart.current = undefined;
      setActive(false);
    },
    onMouseDown(event: MouseEvent<HTMLElement>) {
      if (event.button === 0) setActive(true);
    },
    onMouseUp: () => setActive(false),
    onClick(event: MouseEvent<HTMLElement>) {
      event.preventDefault();
      press(event);
    },
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      // The handlers here replace those in `props`, so the caller's own must be called by hand.
      props.onKeyDown?.(event as KeyboardEvent<HTMLDivElement>);
      // Keys pressed in a child, such as a text field, bubble up to here and must not press.
      if (event.target !== event.currentTarget || !["Enter", " "].includes(event.key)) return;
      // Also while the key is held: Space would scroll the page.
      event.preventDefault();
      if (!event.repeat) press(event);
    },
  };

  const hover = (isHovering: boolean, callback?: Handler) => (event: MouseEvent<HTMLElement>) => {
    // Only entering is gated. Leaving must still clear the hover when a touch has shut the gate
    // meanwhile.
    if (isHovering && !hoverGate.isHoverEnabled) return;
    setHovered(isHovering);
    // A mouse button let go outside sends no `mouseup` here, and the active look would stay.
    if (!isHovering) setActive(false);
    if (!isDisabled) callback?.(event);
  };

  const looksDisabled = isDisabled || looksDisabledButPressable;
  // The first match wins: a button that only looks disabled reports that even while it is held
  // down.
  const state: InteractionState =
    (isDisabled && "disabled") ||
    (looksDisabledButPressable && "looksDisabledButPressable") ||
    (isActive && "active") ||
    (isHovered && "hover") ||
    "inactive";

  // `props` may replace `tabIndex` and `aria-disabled`, which come before them, but not the hover
  // listeners after them. A disabled control gets no press handlers at all.
  return (
    <View
      tabIndex={focusable && !isDisabled ? 0 : -1}
      aria-disabled={isDisabled || undefined}
      {...props}
      {...(!isDisabled && pressHandlers)}
      accessibilityRole={accessibilityRole}
      onMouseEnter={hover(true, onHoverStart)}
      onMouseOver={hover(true, onHoverOver)}
      onMouseLeave={hover(false, onHoverEnd)}
      className={joinClasses(styles.pressable, className)}
      style={[
        style,
        looksDisabled ? disabledStyle : state === "active" ? activeStyle : state === "hover" && hoverStyle,
      ]}
    >
      {hitSlop && !isDisabled && <HitArea {...hitSlop} />}
      {typeof children === "function" ? children(state) : children}
    </View>
  );
}

/**
 * With a `top` of 10 the area begins 10px above the control. Being a child, it lets its presses
 * bubble to the `Pressable`.
 */
function HitArea({ top = 0, right = 0, bottom = 0, left = 0 }: NonNullable<PressableProps["hitSlop"]>) {
  return (
    <span
      aria-hidden
      style={{ position: "absolute", inset: `${-top}px ${-right}px ${-bottom}px ${-left}px` }}
    />
  );
}
