/**
 * Whoever starts a film or a voice wants to hear that one, so it pauses what sounds already. Those without sound go on,
 * such as the picture of one's own camera.
 */
const isHeard = ({ paused, muted, volume }: HTMLMediaElement) => !paused && !muted && volume > 0;

/** Before somebody speaks, too: the microphone would hear it. */
export function pausePlayers(except?: HTMLMediaElement): void {
  for (const player of document.querySelectorAll<HTMLMediaElement>("audio, video")) {
    if (player !== except && isHeard(player)) player.pause();
  }
}

const follow = ({ target }: Event) => {
  const player = target as HTMLMediaElement;
  if (isHeard(player)) pausePlayers(player);
};

globalThis.document?.addEventListener("play", follow, true);
// Somebody turns the sound of a film on.
globalThis.document?.addEventListener("volumechange", follow, true);
