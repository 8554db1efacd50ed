/*
 * Lets presses, outside clicks and drags be tried, and writes what was heard into output elements
 * that can be read as text. Handlers made by one helper add a word to a growing list, while the
 * outside click overwrites a text of its own.
 */
import { useState } from "react";
import { OutsideClick, OutsideClickTarget } from "../../overlays/outside_click";
import { Pressable } from "../../kit/pressable";
import { TouchTracker } from "../../kit/touch_tracker";
import { TouchView } from "../../kit/touch_view";
import { StyleSheet } from "../../layout/style_sheet";
import { States } from "../states";

const styles = StyleSheet.create({
  box: {
    padding: 16,
    borderRadius: 6,
    background: "white",
    small: { padding: 8 },
  },
  active: { background: "var(--primary)", color: "white" },
  hover: { background: "var(--primaryLight)" },
  disabled: { color: "var(--textDisabled)" },
});

/**
 * Spread on all three Pressables, so that they differ just in their flags, test ids and handlers.
 */
const looks = {
  style: styles.box,
  activeStyle: styles.active,
  hoverStyle: styles.hover,
  disabledStyle: styles.disabled,
};

export default function Pressing() {
  // Grows in the order of events and is never cleared while the group is mounted.
  const [heard, setHeard] = useState<string[]>([]);
  // Holds the last target alone, turned into a string, so a click without a named target still
  // leaves some text.
  const [outside, setOutside] = useState("");
  // Returns the handler rather than adding the word at once. The updater form keeps both words
  // when two events come before the next render. The end of a drag calls the result immediately,
  // since its word, such as "moved 42", depends on the distance.
  const hear = (what: string) => () => setHeard((all) => [...all, what]);

  return (
    <>
      <output data-testid="heard">{heard.join(", ")}</output>
      <States of="Pressable">
        <Pressable {...looks} testID=":press" onPress={hear("press")}>
          {(state) => state}
        </Pressable>
        <Pressable {...looks} testID=":disabled" onPress={hear("disabled")} isDisabled>
          {(state) => state}
        </Pressable>
        <Pressable {...looks} testID=":looks-disabled" onPress={hear("press")} looksDisabledButPressable>
          {(state) => state}
        </Pressable>
      </States>
      <States of="OutsideClick">
        <output data-testid="heard-outside">{outside}</output>
        <OutsideClick
          style={styles.box}
          testID=":inside"
          onOutsideClick={(_, target) => setOutside(String(target))}
        >
          Inside
        </OutsideClick>
        <OutsideClickTarget target="Neighbour" style={styles.box} testID=":neighbour">
          A neighbour with a name
        </OutsideClickTarget>
      </States>
      <States of="TouchView, TouchTracker">
        <TouchView
          style={styles.box}
          testID=":drag"
          onTouchStart={hear("start")}
          onTouchMove={() => undefined}
          onTouchEnd={(_, { dx }) => hear(`moved ${Math.round(dx)}`)()}
        >
          Drag me
        </TouchView>
        <TouchTracker hitSlopLeft={20}>
          {(isTouched, isTouchTarget) => (
            <div style={{ padding: 16, background: isTouched ? "var(--fadedGreen)" : "white" }}>
              {isTouchTarget ? "Began here" : "Press near me"}
            </div>
          )}
        </TouchTracker>
      </States>
    </>
  );
}
