import { useEffect, useState } from "react";
import type { CaptionSound, VoiceSession } from "../../media";

const READ_MS = 5000;

/** What there is of a voice while it is recorded. Without it the whole recording would go with the tab. */
export function useUnfinishedVoice({ state, device }: VoiceSession): CaptionSound | undefined {
  const [voice, setVoice] = useState<CaptionSound>();
  const isActive = state.isActive();
  useEffect(() => {
    if (!isActive) return;
    let audioUrl = "";
    const read = () => {
      const { file, sampleRate = 1 } = device.readSoFar?.() ?? {};
      if (!file) return;
      URL.revokeObjectURL(audioUrl);
      audioUrl = URL.createObjectURL(file);
      // Each sample has two bytes.
      setVoice({ audioUrl, duration: file.size / 2 / sampleRate });
    };
    const timer = setInterval(read, READ_MS);
    return () => {
      clearInterval(timer);
      URL.revokeObjectURL(audioUrl);
      setVoice(undefined);
    };
  }, [isActive, device]);
  return voice;
}
