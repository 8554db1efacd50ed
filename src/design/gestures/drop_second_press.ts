import { lastPress } from "../overlays/use_double_click_guard";

/** Slower presses are meant. */
const SHIELD_MS = 500;
/** Around the first press; a finger that comes down elsewhere means what is there, a stroke for instance. */
const SHIELD_PX = 160;
/** For menus that open under the finger: their other options may be pressed at once. */
export const SAME_POINT_PX = 40;

/**
 * Children tap twice when they mean once, and many people double-click whatever they press. Called as the screen changes,
 * this keeps the second press from whatever has come up in the same place.
 */
export function dropSecondPress(sizePx = SHIELD_PX): void {
  if (Number.isNaN(lastPress.x)) return;
  const shield = document.createElement("div");
  const [left, top] = [lastPress.x, lastPress.y].map((middle) => `${middle - sizePx / 2}px`);
  const size = `${sizePx}px`;
  Object.assign(shield.style, {
    position: "fixed",
    left,
    top,
    width: size,
    height: size,
    zIndex: "2147483647",
    userSelect: "none",
  });
  // The press changes nothing: what is open stays open, and what has the focus keeps it.
  shield.dataset.overlay = "";
  shield.addEventListener("mousedown", (event) => event.preventDefault());
  // An open dialog lies over everything beside it.
  const dialogs = document.querySelectorAll("dialog[open]");
  (dialogs[dialogs.length - 1] ?? document.body).append(shield);
  setTimeout(() => shield.remove(), SHIELD_MS);
}
