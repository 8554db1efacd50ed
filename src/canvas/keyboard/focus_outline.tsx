import type { FabricObject } from "fabric";
import { useState } from "react";
import { ObjectBorder } from "../object_buttons/object_border";
import { describeObject, describeStates } from "./object_description";
import styles from "./keyboard.module.css";

interface Props {
  focusedObject: FabricObject | null;
  activeObject: FabricObject | null;
  /** It is spoken of all the same. */
  hideBorder: boolean;
}

const NO_BREAK_SPACE = "\u00A0";

/** Shows and tells which object of the page the keyboard has reached. */
export function FocusOutline({ focusedObject, activeObject, hideBorder }: Props) {
  const [focus, setFocus] = useState({ object: focusedObject, changes: 1 });
  if (focus.object !== focusedObject) setFocus({ object: focusedObject, changes: focus.changes + 1 });
  if (!focusedObject) return hideBorder ? null : <div className={styles.ring} />;
  return (
    <ObjectBorder fabricObject={focusedObject} hideBorder={hideBorder} className={styles.outline}>
      <section
        aria-atomic
        aria-live="assertive"
        data-testid=":canvas-focused-object"
        className={styles.spoken}
      >
        {describeObject(focusedObject)}
        {describeStates(focusedObject, focusedObject === activeObject)}
        {/* What is the same as before isn't read again: two objects without a name would sound like one. */}
        {focus.changes % 2 === 1 && NO_BREAK_SPACE}
      </section>
    </ObjectBorder>
  );
}
