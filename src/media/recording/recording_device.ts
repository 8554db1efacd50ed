/** A WAV. */
export interface UnfinishedVoice {
  file: Blob;
  sampleRate: number;
}

/** What makes a recording: a voice recorder, the camera, the page that one draws on. */
export interface RecordingDevice<Recording> {
  isSupported(): Promise<boolean>;
  /** Asks for the microphone, and the camera if it needs one. The signal is aborted right before `cancel`. */
  prepare(signal: AbortSignal): Promise<void>;
  start(): Promise<void>;
  pause(): Promise<void>;
  resume(): Promise<void>;
  /** Ends the recording and hands it over. */
  stop(): Promise<Recording | undefined>;
  /** What a voice recorder has until now, while it goes on. The phone app keeps that to itself. */
  readSoFar?(): UnfinishedVoice | undefined;
  /** Drops everything, whenever it is called. */
  cancel(): Promise<void>;
  /** Called when it can't go on by itself. `stop` then gives what there is, or tells why there is nothing. */
  onInterrupted?: () => void;
}
