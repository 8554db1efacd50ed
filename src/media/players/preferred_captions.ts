import { isMobileWebviewApp } from "../../core/environment/environment";
import { TextTrackMode } from "./media_player";

const STORAGE_KEY = "kivora_preferred_caption_language";

export function getCanViewVideoCaptions(videoCaptionsMode: unknown): boolean {
  return ["ON", "VIEW_ONLY", true].includes(videoCaptionsMode as string);
}

/** Later films begin with captions in the same language; without a language, with none. */
export function rememberCaptionLanguage(language: string | undefined): void {
  try {
    if (language) localStorage.setItem(STORAGE_KEY, language);
    else localStorage.removeItem(STORAGE_KEY);
  } catch {
    // Browsers may refuse to store: then they are chosen each time.
  }
}

/** Browsers turn captions on as they like. Gives what ends the watch over them. */
export function showPreferredCaptions(video: HTMLVideoElement): () => void {
  const { textTracks } = video;
  const apply = () => {
    const preferred = readPreferredLanguage();
    for (const track of textTracks) {
      track.mode = track.language === preferred ? TextTrackMode.SHOWING : TextTrackMode.HIDDEN;
    }
  };
  const watch = new AbortController();
  const { signal } = watch;
  video.addEventListener("loadedmetadata", apply, { signal });
  if (!isMobileWebviewApp()) textTracks.addEventListener("addtrack", apply, { signal });
  return () => watch.abort();
}

function readPreferredLanguage(): string | null {
  try {
    return localStorage.getItem(STORAGE_KEY);
  } catch {
    return null;
  }
}
