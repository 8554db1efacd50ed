type Status = "OFF" | "STARTING" | "RECORDING" | "PAUSED" | "STOPPING";

/** What happened between two states. */
const RecordingStateChange = {
  NONE: "NONE",
  START: "START",
  STOP: "STOP",
  PAUSE: "PAUSE",
  RESUME: "RESUME",
} as const;
type RecordingStateChange = (typeof RecordingStateChange)[keyof typeof RecordingStateChange];

let isComplete = false;

/** Where a recording is. There are only these five, so that they can be compared with `===`. */
export class RecordingState {
  static readonly OFF = new RecordingState("OFF");
  static readonly STARTING = new RecordingState("STARTING");
  static readonly RECORDING = new RecordingState("RECORDING");
  static readonly PAUSED = new RecordingState("PAUSED");
  static readonly STOPPING = new RecordingState("STOPPING");

  private constructor(readonly _status: Status) {
    if (isComplete) {
      throw new Error(
        "RecordingState is an enum and should not be constructed directly; please use an existing RecordingState.* declared in recording_state",
      );
    }
    Object.freeze(this);
  }

  /** It records, or rests between. */
  isActive(): boolean {
    return this === RecordingState.RECORDING || this === RecordingState.PAUSED;
  }

  isRecording(): boolean {
    return this === RecordingState.RECORDING;
  }

  isPaused(): boolean {
    return this === RecordingState.PAUSED;
  }

  isOff(): boolean {
    return this === RecordingState.OFF;
  }

  isStartingOrStopping(): boolean {
    return this === RecordingState.STARTING || this === RecordingState.STOPPING;
  }

  start(): RecordingState {
    return this.isOff() ? RecordingState.STARTING : this;
  }

  /** What is only starting has to be stopped too. */
  stop(): RecordingState {
    return this.isOff() ? this : RecordingState.STOPPING;
  }

  pause(): RecordingState {
    return RecordingState.PAUSED;
  }

  resume(): RecordingState {
    return RecordingState.RECORDING;
  }

  /** The device's own answers, such as STARTING to RECORDING, are no change to act on. */
  compareToPrevious(previous: RecordingState): RecordingStateChange {
    const { NONE, START, STOP, PAUSE, RESUME } = RecordingStateChange;
    switch (this) {
      case RecordingState.STARTING:
        return previous.isOff() ? START : NONE;
      case RecordingState.RECORDING:
        return previous.isPaused() ? RESUME : NONE;
      case RecordingState.PAUSED:
        return previous.isRecording() ? PAUSE : NONE;
      case RecordingState.STOPPING:
        return previous === this ? NONE : STOP;
      default:
        return NONE;
    }
  }
}

isComplete = true;
