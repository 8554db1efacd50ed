/**
 * Asks for the microphone or camera. Aborting gives it back, also when the permission comes only afterwards. Rejects as
 * the browser does when there is no device or no permission.
 */
export async function openInputs(
  constraints: MediaStreamConstraints,
  signal: AbortSignal,
): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia(constraints);
  const stop = () => stopTracks(stream);
  if (signal.aborted) stop();
  signal.throwIfAborted();
  signal.addEventListener("abort", stop, { once: true });
  return stream;
}

export function stopTracks(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
