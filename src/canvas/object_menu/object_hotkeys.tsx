/*
 * Ties key combinations to the ObjectMenuActions of the selected object, which also carries the
 * scene. Only rotation bypasses those actions and goes straight to scene.editing.
 */
import { Hotkeys } from "../../design/gestures/hotkeys";
import { objectCanRotate, objectIsActionable } from "../objects/lock_status";
import { ROTATION_DIRECTION } from "../scene/rotation_utils";
import type { ObjectMenuActions, OrderAction } from "./object_menu_actions";

/**
 * Commas separate alternatives, here one for cmd and one for ctrl. The Record type demands keys
 * for each OrderAction.
 */
const ORDER_KEYS: Record<OrderAction, string> = {
  bring_to_front: "cmd+shift+up,ctrl+shift+up",
  bring_forward: "cmd+up,ctrl+up",
  send_backward: "cmd+down,ctrl+down",
  send_to_back: "cmd+shift+down,ctrl+shift+down",
};

/** The shortcuts that act on the selected object. */
export function ObjectHotkeys({ actions }: { actions: ObjectMenuActions }) {
  const { object, scene } = actions;
  // Switches off ordering and duplicating only. The lock shortcut must not depend on it, or a
  // locked object could not be unlocked by key.
  const isFixed = !objectIsActionable(object);
  const { CW, CCW } = ROTATION_DIRECTION;
  // One entry serves both directions of rotation: a shortcut ending in "right" gives CW, and any
  // other gives CCW, so "alt+left" gives CCW.
  return (
    <>
      <Hotkeys
        keyName="cmd+shift+l,ctrl+shift+l"
        disabled={scene.editing.leavesCopies(object)}
        preventDefault
        allowRepeat
        onKeyDown={() => actions.toggleLock()}
      />
      <Hotkeys
        keyName="cmd+shift+m,ctrl+shift+m"
        disabled={!scene.flags.isOn("enable-lock-size")}
        preventDefault
        allowRepeat
        onKeyDown={() => actions.toggleSizeLock()}
      />
      <Hotkeys keyName="cmd+k,ctrl+k" preventDefault onKeyDown={() => actions.editLink()} />
      {Object.entries(ORDER_KEYS).map(([action, keyName]) => (
        <Hotkeys
          key={action}
          keyName={keyName}
          disabled={isFixed}
          allowRepeat
          onKeyDown={() => actions.changeOrder(action as OrderAction)}
        />
      ))}
      <Hotkeys
        keyName="cmd+d,ctrl+d"
        disabled={isFixed}
        preventDefault
        onKeyDown={() => actions.duplicate()}
      />
      <Hotkeys
        keyName="alt+right,cmd+right,alt+left,cmd+left"
        disabled={!objectCanRotate(object)}
        preventDefault
        allowRepeat
        onKeyDown={(shortcut) => scene.editing.rotateObject(object, shortcut.endsWith("right") ? CW : CCW)}
      />
    </>
  );
}
