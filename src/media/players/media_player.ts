import { observable, observableRef, runInAction } from "mobx";
import { createContext, useContext } from "react";
import { deviceInfo } from "../../core/environment/device_info";
import { isSecondPress } from "../../design/gestures/second_press";

export const TextTrackMode = { DISABLED: "disabled", SHOWING: "showing", HIDDEN: "hidden" } as const;

interface BufferedRange {
  /** Seconds. */
  start: number;
  end: number;
}

export interface CaptionTrack {
  language: string;
  label: string;
  isShowing: boolean;
}

const NUDGE_S = 0.05;
/** Further than any recording is long. */
const FAR_AWAY_S = 1e7;

/** Follows an audio or video element and steers it. Before there is an element, nothing happens. */
export class MediaPlayer {
  /** Seconds. */
  @observable accessor time = 0;
  /** Not a number before it is known; infinite for recordings that don't tell. */
  @observable accessor duration = NaN;
  @observable accessor paused = true;
  @observable accessor muted = false;
  @observable accessor volume = 1;
  @observableRef accessor buffered: readonly BufferedRange[] = [];
  /** The captions that there are, and which of them are shown. */
  @observableRef accessor captions: readonly CaptionTrack[] = [];

  #element: HTMLMediaElement | undefined;
  /** From the call until the element says that it plays: it must not be asked for anything else meanwhile. */
  #isStarting = false;
  #isMeasuring = false;

  /**
   * The element itself must not have `autoPlay`: React may throw it away before it comes into the page, and browsers play
   * it all the same, where nobody can stop it.
   */
  constructor(private readonly playsAtOnce = false) {}

  get element(): HTMLMediaElement | undefined {
    return this.#element;
  }

  /** The `ref` of the element. */
  readonly attach = (element: HTMLMediaElement): (() => void) => {
    this.#element = element;
    const listening = new AbortController();
    const on = (name: keyof HTMLMediaElementEventMap, follow: () => void) =>
      element.addEventListener(name, () => runInAction(follow), { signal: listening.signal });
    const followState = () => {
      this.paused = element.paused;
      this.muted = element.muted;
      this.volume = element.volume;
    };
    const followBuffer = () => (this.buffered = readRanges(element.buffered));
    on("play", () => {
      this.#isStarting = false;
      followState();
    });
    on("pause", followState);
    on("volumechange", followState);
    on("timeupdate", () => {
      if (!this.#isMeasuring) this.time = element.currentTime;
    });
    on("progress", followBuffer);
    on("durationchange", () => {
      followBuffer();
      this.#followDuration(element);
    });
    const followCaptions = () => (this.captions = readCaptions(element.textTracks));
    for (const change of ["addtrack", "removetrack", "change"]) {
      element.textTracks.addEventListener(change, followCaptions, { signal: listening.signal });
    }
    followCaptions();
    runInAction(() => {
      followState();
      this.time = 0;
      this.duration = element.duration;
    });
    if (this.playsAtOnce && element.paused) this.play();
    return () => {
      listening.abort();
      this.#element = undefined;
      queueMicrotask(() => stopLoading(element));
    };
  };

  /** A browser that doesn't let it play leaves it paused. */
  play(): void {
    if (this.#isStarting || !this.#element) return;
    this.#isStarting = true;
    const end = () => (this.#isStarting = false);
    this.#element.play().then(end, end);
  }

  pause(): void {
    if (!this.#isStarting) this.#element?.pause();
  }

  togglePlay(): void {
    if (isSecondPress()) return;
    if (this.paused) this.play();
    else this.pause();
  }

  seek(seconds: number): void {
    // Browsers refuse a place in something whose length they don't know.
    if (!this.#element || !Number.isFinite(this.duration)) return;
    const time = clamp(seconds, this.duration);
    this.#element.currentTime = time;
    this.time = time;
  }

  nudge(direction: 1 | -1): void {
    if (this.#element) this.seek(this.#element.currentTime + direction * NUDGE_S);
  }

  toggleSound(): void {
    if (this.#element && !isSecondPress()) this.#element.muted = !this.#element.muted;
  }

  /** Shows the captions at this place in the list and hides the others. */
  showTextTrack(index: number): void {
    [...(this.#element?.textTracks ?? [])].forEach((track, position) => {
      track.mode = position === index ? TextTrackMode.SHOWING : TextTrackMode.HIDDEN;
    });
  }

  /**
   * Recordings of a browser don't say how long they are. Chrome finds out when it is sent beyond their end, and is
   * called back then.
   */
  #followDuration(element: HTMLMediaElement): void {
    if (deviceInfo.isChrome && element.duration === Infinity) {
      this.#isMeasuring = true;
      element.currentTime = FAR_AWAY_S;
      return;
    }
    if (this.#isMeasuring) {
      this.#isMeasuring = false;
      element.currentTime = 0;
    }
    this.duration = element.duration;
  }
}

const MediaPlayerContext = createContext<MediaPlayer | undefined>(undefined);

/** The player around a control. */
export function useMediaPlayer(): MediaPlayer {
  return useContext(MediaPlayerContext)!;
}

export const MediaPlayerProvider = MediaPlayerContext.Provider;

/** An element that was taken away would go on loading what nobody hears or sees. */
function stopLoading(element: HTMLMediaElement): void {
  if (element.isConnected) return;
  element.removeAttribute("src");
  element.replaceChildren();
  element.load();
}

function readRanges(ranges: TimeRanges): BufferedRange[] {
  return Array.from({ length: ranges.length }, (_, index) => ({
    start: ranges.start(index),
    end: ranges.end(index),
  }));
}

function readCaptions(tracks: TextTrackList): CaptionTrack[] {
  return [...tracks].map(({ language, label, mode }) => ({
    language,
    label,
    isShowing: mode === TextTrackMode.SHOWING,
  }));
}

function clamp(value: number, max: number): number {
  return Math.min(Math.max(value, 0), max);
}
