import { pause } from "../core/network/pause";

/** Milliseconds between two tries. Browsers say that they are online a moment before anything gets through. */
const PAUSES = [0, 1000, 4000];

/** Pictures that didn't come for want of a connection come with it. */
export function fetchMissingPictures(): () => void {
  const listener = new AbortController();
  const { signal } = listener;
  const fetchAgain = async () => {
    for (const wait of PAUSES) {
      await pause(wait, signal);
      if (signal.aborted) return;
      for (const picture of document.images) {
        const { src, complete, naturalWidth } = picture;
        // Browsers ask again for an address that is set again.
        if (src && complete && !naturalWidth) picture.src = src;
      }
    }
  };
  window.addEventListener("online", fetchAgain, { signal });
  return () => listener.abort();
}
