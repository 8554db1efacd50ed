import type { AssetData, VideoInfo } from "../../core/assets/asset_data";

export const RecordingType = { SCREEN: "SCREEN", VIDEO: "VIDEO" } as const;
export type RecordingType = (typeof RecordingType)[keyof typeof RecordingType];

/** The poster of a recording, and when in it that was taken. */
export interface ThumbnailInfo {
  /** Milliseconds, without pauses. */
  timestamp: number;
  /** A data URL. */
  url: string;
}

export interface CapturedVideo extends Omit<AssetData, "videoInfo"> {
  videoInfo?: Partial<VideoInfo>;
}

/**
 * Makes a film of the frames that are drawn on a canvas, or of the camera, with the microphone's sound. Times are
 * those of the display's frames, in milliseconds, which go on while it rests.
 */
export interface FrameCapturer {
  isSupported(): Promise<boolean>;
  /** The constraints are for the camera. Aborting gives back what was granted. */
  requestPermissions(signal: AbortSignal, constraints?: MediaStreamConstraints): Promise<void>;
  start(): Promise<void>;
  pause(timeMs: number): Promise<void>;
  resume(timeMs: number): Promise<void>;
  /** A frame is ready. Answers true to get fewer of them. */
  capture(timeMs: number): Promise<boolean>;
  stop(thumbnail: ThumbnailInfo | undefined, timeMs: number): Promise<CapturedVideo | undefined>;
  /** What there is of a film that still goes on. The phone app keeps that to itself. */
  readSoFar?(): Blob | undefined;
  /** Drops the recording and gives the microphone and camera back. */
  stopRecordingTracks(): Promise<void>;
  /** Called when it can't go on by itself; `stop` then gives what there is. */
  onInterrupted?: () => void;
}
