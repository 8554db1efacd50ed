import { tell } from "../../design/dialogs/ask";
import { Refusal } from "./placer";

/** Some browsers load no sound before it is played, and say nothing. */
const LONGEST_WAIT_MS = 3000;

/** Refuses a chosen file that is no sound, so that nobody posts a "Listen" that stays silent. */
export async function checkSound(soundUrl: string): Promise<void> {
  // The phone app has tried its files already.
  if (!soundUrl.startsWith("blob:")) return;
  const player = document.createElement("audio");
  const isBroken = await new Promise<boolean>((resolve) => {
    player.addEventListener("loadedmetadata", () => resolve(false));
    player.addEventListener("error", () => resolve(true));
    setTimeout(() => resolve(false), LONGEST_WAIT_MS);
    player.src = soundUrl;
  });
  if (isBroken) throw new Refusal(alertUnplayable);
}

function alertUnplayable(): Promise<unknown> {
  return tell({
    title: { i18nKey: "audioRecorder:audioLoadingErrorTitle" },
    message: { i18nKey: "audioRecorder:audioLoadingErrorMessage" },
    isOverWork: true,
  });
}
