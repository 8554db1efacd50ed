/** Slower presses are meant. */
const SHIELD_MS = 500;

/**
 * Children tap twice when they mean once, and many people double-click whatever they press. Called as the screen changes,
 * this keeps the second press from whatever has come up in the same place.
 */
export function dropSecondPress(): void {
  const shield = document.createElement("div");
  Object.assign(shield.style, { position: "fixed", inset: "0", zIndex: "2147483647" });
  document.body.append(shield);
  setTimeout(() => shield.remove(), SHIELD_MS);
}
