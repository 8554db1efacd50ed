/** Slower taps are meant. */
const SHIELD_MS = 400;

/**
 * Young children tap twice when they mean once. Called as the screen changes, this keeps the second tap from whatever has
 * come up under the finger.
 */
export function dropSecondTap(): void {
  if (window.matchMedia("(pointer: coarse)").matches) dropSecondPress();
}

/** The same for everybody, also with a mouse: where a double click would decide about two things. */
export function dropSecondPress(): void {
  const shield = document.createElement("div");
  Object.assign(shield.style, { position: "fixed", inset: "0", zIndex: "2147483647" });
  document.body.append(shield);
  setTimeout(() => shield.remove(), SHIELD_MS);
}
