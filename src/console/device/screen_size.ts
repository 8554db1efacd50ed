/** A narrower window counts as a phone. */
const MOBILE_SCREEN_MAX_WIDTH = 992;

export function isMobileScreenSize(): boolean {
  return window.innerWidth < MOBILE_SCREEN_MAX_WIDTH;
}
