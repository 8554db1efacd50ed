import { Hotkeys } from "../../design/gestures/hotkeys";
import { objectCanRotate, objectIsActionable } from "../objects/lock_status";
import type { ObjectMenuActions } from "./object_menu_actions";

/** The shortcuts that act on the selected object. */
export function ObjectHotkeys({ actions }: { actions: ObjectMenuActions }) {
  const { object, scene } = actions;
  const isFixed = !objectIsActionable(object);
  return (
    <>
      <Hotkeys
        keyName="cmd+shift+l,ctrl+shift+l"
        disabled={scene.editing.leavesCopies(object)}
        preventDefault
        allowRepeat
        onKeyDown={() => actions._toggleActiveObjectLockStatus()}
      />
      <Hotkeys
        keyName="cmd+shift+m,ctrl+shift+m"
        disabled={!scene.flags.isOn("enable-lock-size")}
        preventDefault
        allowRepeat
        onKeyDown={() => actions._toggleActiveObjectLockSize()}
      />
      <Hotkeys keyName="cmd+k,ctrl+k" preventDefault onKeyDown={() => actions._handleLinkHotkey()} />
      <Hotkeys
        keyName="cmd+shift+up,ctrl+shift+up"
        disabled={isFixed}
        allowRepeat
        onKeyDown={() => actions._moveActiveObjectToFront()}
      />
      <Hotkeys
        keyName="cmd+up,ctrl+up"
        disabled={isFixed}
        allowRepeat
        onKeyDown={() => actions._moveActiveObjectForward()}
      />
      <Hotkeys
        keyName="cmd+down,ctrl+down"
        disabled={isFixed}
        allowRepeat
        onKeyDown={() => actions._moveActiveObjectBackward()}
      />
      <Hotkeys
        keyName="cmd+shift+down,ctrl+shift+down"
        disabled={isFixed}
        allowRepeat
        onKeyDown={() => actions._moveActiveObjectToBack()}
      />
      <Hotkeys
        keyName="cmd+d,ctrl+d"
        disabled={isFixed}
        preventDefault
        onKeyDown={() => actions._duplicateObject()}
      />
      <Hotkeys
        keyName="alt+right,cmd+right,alt+left,cmd+left"
        disabled={!objectCanRotate(object)}
        preventDefault
        allowRepeat
        onKeyDown={(shortcut) => actions._processRotateHotkeys(shortcut)}
      />
    </>
  );
}
