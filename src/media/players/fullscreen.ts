/** iPhones know fullscreen only for films, under names of their own. */
interface AppleVideo {
  webkitEnterFullscreen?(): void;
  webkitExitFullscreen?(): void;
}

/** Who had the keys then: some browsers take them from the page before they tell of the change. */
let pressed: HTMLElement | null = null;

export function showFullscreen(video: HTMLMediaElement | undefined): void {
  if (!video) return;
  pressed = document.activeElement as HTMLElement | null;
  // Refused without a press, or by the page around ours: the film stays where it is.
  if (document.fullscreenEnabled) video.requestFullscreen().catch(() => {});
  else (video as AppleVideo).webkitEnterFullscreen?.();
}

/** To the button that filled the screen, or whatever had them beside it. */
export function giveKeysBack(): void {
  pressed?.focus({ preventScroll: true });
}

export function leaveFullscreen(video: HTMLMediaElement | undefined): void {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {});
  else (video as AppleVideo | undefined)?.webkitExitFullscreen?.();
}
