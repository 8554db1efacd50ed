/** iPhones know fullscreen only for films, under names of their own. */
interface AppleVideo {
  webkitEnterFullscreen?(): void;
  webkitExitFullscreen?(): void;
}

export function showFullscreen(video: HTMLMediaElement | undefined): void {
  if (!video) return;
  // Refused without a press, or by the page around ours: the film stays where it is.
  if (document.fullscreenEnabled) video.requestFullscreen().catch(() => {});
  else (video as AppleVideo).webkitEnterFullscreen?.();
}

export function leaveFullscreen(video: HTMLMediaElement | undefined): void {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {});
  else (video as AppleVideo | undefined)?.webkitExitFullscreen?.();
}
