/*
 * Holds the chosen delay as an index into a short list, and runs the count-down before a photo or
 * video. The index is observable, so a view showing the seconds follows each toggle.
 */
import { observable } from "mobx";
import { tabStorage } from "../../core/store/tab_storage";
import { countDown } from "../recording/countdown_overlay";

type CameraMode = "photo" | "video";

/** Seconds. */
const CAMERA_TIMER_DELAYS = [0, 3, 10];

const MODES = {
  photo: {
    storageKey: "photoTimerDelayIndex",
    firstIndex: 0,
    words: { countdownCompleteMessage: "😄" },
  },
  video: {
    storageKey: "videoTimerDelayIndex",
    firstIndex: 1,
    words: {
      countdownMessage: "Recording Video in... ",
      countdownCompleteMessage: "Recording Video in... Go!",
      completeButtonTitle: "Start Recording",
    },
  },
};

/** Leaves time to get in front of the camera. The tab remembers the choice, for photos and videos apart. */
export class SelfTimer {
  @observable accessor #index: number;

  constructor(private readonly mode: CameraMode) {
    const { storageKey, firstIndex } = MODES[mode];
    const stored = Number(tabStorage.get(storageKey) ?? firstIndex);
    // Checks for an existing index, so a stored 7 or a word that becomes NaN falls back to the
    // first choice: 0 seconds for photos, 3 for videos.
    this.#index = stored in CAMERA_TIMER_DELAYS ? stored : firstIndex;
  }

  get seconds(): number {
    return CAMERA_TIMER_DELAYS[this.#index]!;
  }

  toggle(): void {
    // Goes round: index 2 (10 seconds) is followed by 0, no delay.
    this.#index = (this.#index + 1) % CAMERA_TIMER_DELAYS.length;
    tabStorage.set(MODES[this.mode].storageKey, String(this.#index));
  }

  /** Resolves to false when somebody broke it off. */
  async countDown(signal: AbortSignal): Promise<boolean> {
    // Without a delay no overlay appears, and the caller goes on at once.
    if (!this.seconds) return true;
    const { words } = MODES[this.mode];
    return countDown(
      { ...words, seconds: this.seconds, countdownType: this.mode, contentLocation: "top" },
      signal,
    );
  }
}
