import { clearWithUser } from "../../core/store/user_data";
import styles from "./screenreader_header.module.css";

/** Screen readers only tell what changes in a place that they know. */
const NOTICE_MS = 200;

let place: HTMLElement | undefined;

/** Whoever comes next finds nothing of what it said. */
clearWithUser({ clearUserData: () => place?.replaceChildren() });

/** Tells those who hear the page what others see. It outlives the screen, which may be about to go. */
export function say(words: string): void {
  place ??= document.body.appendChild(document.createElement("output"));
  place.className = styles.hidden!;
  // At its own place, below the page, it would add a pixel: the editor then has a scrollbar.
  place.style.top = "0";
  place.textContent = "";
  setTimeout(() => (place!.textContent = words), NOTICE_MS);
}
