import { useEffect, useMemo, useRef, useState } from "react";
import { attachZoom } from "../../gestures/attach_zoom";
import { GestureDiv } from "../../gestures/gesture_div";
import { Hotkeys } from "../../gestures/hotkeys";
import { PullDown } from "../../gestures/pull_down";
import { createGestureHandlers, isSwipeLeft, isSwipeRight } from "../../gestures/touch_gestures";
import { drawing } from "../../pictures/picture_address";
import { States } from "../states";

const area = { width: 300, height: 220, background: "#fff", overflow: "hidden" } as const;

export default function Gestures() {
  const [news, setNews] = useState("Nothing yet");
  const gestures = useMemo(
    () => [
      createGestureHandlers({ isValid: isSwipeLeft, onGesture: () => setNews("Next page") }),
      createGestureHandlers({ isValid: isSwipeRight, onGesture: () => setNews("Previous page") }),
    ],
    [],
  );
  const refresh = useMemo(() => () => setNews("Pulled down"), []);
  return (
    <>
      <output data-testid="news">{news}</output>
      <States of="attachZoom">
        <ZoomedPicture />
      </States>
      <States of="GestureDiv, PullDown">
        <GestureDiv gestures={gestures} style={area} data-testid="pages">
          Swipe to the left or to the right
        </GestureDiv>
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

function ZoomedPicture() {
  const box = useRef<HTMLDivElement>(null);
  const picture = useRef<HTMLImageElement>(null);
  const [isZoomed, setZoomed] = useState(false);
  useEffect(() => attachZoom(box.current!, picture.current!, setZoomed), []);
  return (
    <div ref={box} style={area} data-testid="zoom">
      <img
        ref={picture}
        src={drawing("journal")}
        alt={isZoomed ? "Enlarged" : "Whole"}
        style={{ width: "100%", transformOrigin: "0 0" }}
      />
    </div>
  );
}
