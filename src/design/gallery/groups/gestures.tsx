/*
 * Lets gestures be tried out: zooming, swiping, pulling down and a hotkey. Apart from zooming,
 * which changes the picture's alt text, each gesture writes a few words into one shared state,
 * shown at the top, so the last one heard is what can be read there.
 */
import { useMemo, useState } from "react";
import { GestureDiv } from "../../gestures/gesture_div";
import { Hotkeys } from "../../gestures/hotkeys";
import { PanAndZoom } from "../../gestures/pan_and_zoom";
import { PullDown } from "../../gestures/pull_down";
import { Swipeable } from "../../gestures/swipeable";
import { createGestureHandlers, isSwipeLeft, isSwipeRight } from "../../gestures/touch_gestures";
import { drawing } from "../../pictures/picture_address";
import { States } from "../states";

/**
 * Clips what grows or moves beyond the box, such as the enlarged picture.
 */
const area = { width: 300, height: 220, background: "#fff", overflow: "hidden" } as const;

export default function Gestures() {
  const [news, setNews] = useState("Nothing yet");
  // Returns a handler instead of setting the words at once; called directly while rendering,
  // setNews would cause another render without end.
  const tell = (words: string) => () => setNews(words);
  // Every gesture renders this component again. The memo keeps the same handlers through that, and
  // the empty list is enough because setNews never changes.
  const gestures = useMemo(
    () => [
      createGestureHandlers({ isValid: isSwipeLeft, onGesture: () => setNews("Next page") }),
      createGestureHandlers({ isValid: isSwipeRight, onGesture: () => setNews("Previous page") }),
    ],
    [],
  );
  // The outer function is run by useMemo; the inner one is the handler, which stays the same
  // between renders.
  const refresh = useMemo(() => () => setNews("Pulled down"), []);
  return (
    <>
      <output data-testid="news">{news}</output>
      <States of="PanAndZoom">
        <div style={area} data-testid="zoom">
          <PanAndZoom>
            {(isZoomed) => (
              <img src={drawing("journal")} alt={isZoomed ? "Enlarged" : "Whole"} style={{ width: "100%" }} />
            )}
          </PanAndZoom>
        </div>
      </States>
      <States of="GestureDiv, Swipeable, PullDown">
        <GestureDiv gestures={gestures} style={area} data-testid="pages">
          Swipe to the left or to the right
        </GestureDiv>
        <div data-testid="swipeable">
          <Swipeable
            style={area}
            enableMouseSwipe
            swipeFns={{ onSwipedLeft: tell("Left"), onSwipedRight: tell("Right") }}
          >
            Swipe with a finger or the mouse
          </Swipeable>
        </div>
        <div style={{ ...area, position: "relative" }} data-testid="pull">
          <PullDown
            onPulldown={refresh}
            threshold={30}
            maxPullHeight={30}
            resetTimeInSec={0.3}
            overlay={<small>Pull to refresh</small>}
          >
            <div style={{ height: "100%", background: "#ebf6ff" }}>Pull me down</div>
          </PullDown>
        </div>
      </States>
      <Hotkeys keyName="ctrl+z,cmd+z" onKeyDown={(shortcut) => setNews(shortcut)} preventDefault>
        Press Ctrl+Z
      </Hotkeys>
    </>
  );
}
