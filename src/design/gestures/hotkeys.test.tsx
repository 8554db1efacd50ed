// @vitest-environment jsdom
import { act } from "react";
import { createRoot } from "react-dom/client";
import { beforeEach, expect, test, vi } from "vitest";
import { Hotkeys } from "./hotkeys";

// React's act() warns wherever this flag isn't set.
(globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;

// Emptying the body unmounts no root, and the shortcuts hang on the document: so each test closes
// what it has opened.
beforeEach(() => {
  document.body.replaceChildren();
});

/**
 * Each call has a root of its own, so one can close while another stays. Through act() the effects
 * have run when it returns, and a press right after it finds the shortcuts bound.
 */
function open(content: React.ReactNode) {
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  const draw = (next: React.ReactNode) => act(() => root.render(next));
  draw(content);
  return { draw, close: () => act(() => root.unmount()) };
}

/**
 * Has to bubble, since the listeners sit on the document, and to be cancelable, or
 * defaultPrevented would stay false.
 */
function press(key: string, init: KeyboardEventInit = {}, target: Element = document.body): KeyboardEvent {
  const event = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true, ...init });
  target.dispatchEvent(event);
  return event;
}

/**
 * Which key comes up doesn't matter: any keyup releases all bindings that are held.
 */
const release = () => document.body.dispatchEvent(new KeyboardEvent("keyup", { key: "x", bubbles: true }));

// "escape" and "esc" are read as the same key. The first press goes to the inner one, the next two
// to the outer, and the fourth finds nothing bound.
test("the newest of several fires, and gives the key back when it goes", () => {
  const [outer, inner] = [vi.fn<() => void>(), vi.fn<() => void>()];
  const page = open(<Hotkeys keyName="esc" onKeyDown={outer} />);
  const dialog = open(<Hotkeys keyName="escape,q" onKeyDown={inner} />);
  press("Escape");
  dialog.close();
  press("Escape");
  press("Escape");
  page.close();
  press("Escape");
  expect(inner).toHaveBeenCalledOnce();
  expect(outer).toHaveBeenCalledTimes(2);
});

// Shortcuts, the key that the event gives, its other fields, and whether it fires. Shift with "+"
// on Equal is tried as "shift +" and then as "shift =", which matches. A plain "-" on Slash counts
// as the sign it gives, so "/" stays silent.
test.for<[string, string, KeyboardEventInit, boolean]>([
  ["ctrl+z,cmd+z", "z", { metaKey: true }, true],
  ["cmd+z", "z", { metaKey: true, shiftKey: true }, false],
  ["shift+cmd+z", "Z", { metaKey: true, shiftKey: true }, true],
  ["z", "z", { ctrlKey: true }, false],
  ["shift+=", "+", { code: "Equal", shiftKey: true }, true],
  ["ctrl+z", "я", { code: "KeyZ", ctrlKey: true }, true],
  ["/", "-", { code: "Slash" }, false],
  ["space,enter", " ", {}, true],
  ["=,-", "-", {}, true],
])("%s on %s", ([keyName, key, init, fires]) => {
  const onKeyDown = vi.fn<() => void>();
  const page = open(<Hotkeys keyName={keyName} onKeyDown={onKeyDown} />);
  press(key, init);
  expect(onKeyDown).toHaveBeenCalledTimes(fires ? 1 : 0);
  page.close();
});

test("a held key fires once; on a Mac a second Cmd+Z comes without a release between", () => {
  const [once, again] = [vi.fn<() => void>(), vi.fn<() => void>()];
  const page = open(
    <>
      <Hotkeys keyName="cmd+z" onKeyDown={once} preventDefault />
      <Hotkeys keyName="up" onKeyDown={again} allowRepeat />
    </>,
  );
  press("z", { metaKey: true });
  expect(press("z", { metaKey: true, repeat: true }).defaultPrevented).toBe(true);
  expect(once).toHaveBeenCalledTimes(1);
  // The event's own repeat flag decides, not a keyup in between, so this counts as a new press.
  press("z", { metaKey: true });
  expect(once).toHaveBeenCalledTimes(2);
  press("ArrowUp");
  press("ArrowUp", { repeat: true });
  expect(again).toHaveBeenCalledTimes(2);
  page.close();
});

test("rests in fields and overlays; a filter speaks for its own shortcuts only", () => {
  const [usual, everywhere, up] = [vi.fn<() => void>(), vi.fn<() => void>(), vi.fn<() => void>()];
  const page = open(
    <>
      <input />
      <div data-overlay="">
        <button>OK</button>
      </div>
      <Hotkeys keyName="a" onKeyDown={usual} />
      <Hotkeys keyName="b" onKeyDown={everywhere} onKeyUp={up} filter={() => true} />
    </>,
  );
  for (const target of document.querySelectorAll("input, button")) {
    press("a", {}, target);
    press("b", {}, target);
    // Needed after each target: a binding is held only once, so two presses before one release
    // would call onKeyUp once.
    release();
  }
  expect(usual).not.toHaveBeenCalled();
  expect(everywhere).toHaveBeenCalledTimes(2);
  expect(up).toHaveBeenCalledTimes(2);
  page.close();
});

test("a disabled one keeps the key and does nothing", () => {
  const [outer, inner] = [vi.fn<() => void>(), vi.fn<() => void>()];
  const page = open(<Hotkeys keyName="a" onKeyDown={outer} />);
  const draw = (disabled: boolean) => <Hotkeys keyName="a" onKeyDown={inner} disabled={disabled} />;
  const other = open(draw(true));
  press("a");
  // Drawing again changes only what the binding looks up. It stays bound as the newest, so the
  // outer one is silent before and after.
  other.draw(draw(false));
  press("a");
  expect(outer).not.toHaveBeenCalled();
  expect(inner).toHaveBeenCalledOnce();
  other.close();
  page.close();
});
