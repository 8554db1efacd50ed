import { lastPress } from "../overlays/use_double_click_guard";

/** Slower presses are meant. */
const SHIELD_MS = 500;
/** Around the first press; a finger that comes down elsewhere means what is there, a stroke for instance. */
const SHIELD_PX = 160;

/**
 * Children tap twice when they mean once, and many people double-click whatever they press. Called as the screen changes,
 * this keeps the second press from whatever has come up in the same place.
 */
export function dropSecondPress(): void {
  if (Number.isNaN(lastPress.x)) return;
  const shield = document.createElement("div");
  const [left, top] = [lastPress.x, lastPress.y].map((middle) => `${middle - SHIELD_PX / 2}px`);
  const size = `${SHIELD_PX}px`;
  Object.assign(shield.style, {
    position: "fixed",
    left,
    top,
    width: size,
    height: size,
    zIndex: "2147483647",
    userSelect: "none",
  });
  // An open dialog lies over everything beside it.
  const dialogs = document.querySelectorAll("dialog[open]");
  (dialogs[dialogs.length - 1] ?? document.body).append(shield);
  setTimeout(() => shield.remove(), SHIELD_MS);
}
