/*
 * Shows the text components with samples picked for their edge cases: shortcuts between colons,
 * addresses with and without a scheme, long notes in small boxes and badge numbers above their
 * limit or at zero.
 */
import { ChipBadge } from "../../text/chip_badge";
import { LinedPaper } from "../../text/lined_paper";
import { Linkify } from "../../text/linkify";
import { ShortcutsText } from "../../text/shortcuts_text";
import { States } from "../states";

/**
 * Words between colons stand for shortcuts, and the line breaks separate the steps. The address
 * has a colon too, as has the time in the second sample, though neither is a shortcut.
 */
const instructions =
  "1. Tap :add: and take a :photo: of your bean.\n2. Use the :label: tool and the :pen: to name its parts.\n" +
  "3. Tap :mic: and tell us what you see. Here is how a bean grows: https://kivora.example/beans :check:";

/**
 * An empty line and an address followed by a full stop are part of the test. The same note goes
 * into both papers, the smaller of which scrolls and has its links turned off.
 */
const note =
  "First we put the bean in a jar with wet paper so we could see inside.\n\nOn day 5 the root came out. " +
  "More at www.kivora.example.com/bean-diary.";

export default function TextGroup() {
  return (
    <>
      <States of="ShortcutsText">
        <div style={{ maxWidth: 420, padding: 16, background: "#fff", borderRadius: 12 }}>
          <ShortcutsText textToConvert={instructions} bindLinks />
        </div>
        <div style={{ maxWidth: 420, padding: 16, background: "#fff", borderRadius: 12 }}>
          <ShortcutsText textToConvert={"We meet at 10:15.\nBring your jar."} />
        </div>
      </States>
      <States of="LinedPaper">
        <div style={{ display: "flex", width: 340, height: 240 }}>
          <LinedPaper text={note} />
        </div>
        <div style={{ display: "flex", width: 300, height: 130 }}>
          <LinedPaper text={note} scrollable disableLinks />
        </div>
      </States>
      <States of="ChipBadge">
        <ChipBadge badgeContent={4} />
        <ChipBadge badgeContent={1000} color="error" />
        <ChipBadge badgeContent={100} max={99} color="secondary" />
        <ChipBadge badgeContent={0} showZero color="warning" />
      </States>
      <States of="Linkify">
        <span>
          <Linkify>Write to priya@willowbrook.example or see (kivora.org/help).</Linkify>
        </span>
      </States>
    </>
  );
}
