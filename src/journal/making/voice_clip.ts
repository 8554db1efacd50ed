import { observable, when } from "mobx";
import type { AudioVars } from "../../media";

/** What the voice recorder and the post tell each other. */
export class VoiceClip {
  readonly audioVars: AudioVars = observable({}, {}, { deep: false });

  get isBusy(): boolean {
    return Boolean(this.audioVars.recordingAudio || this.audioVars.loadingAudio);
  }

  get hasSound(): boolean {
    return this.isBusy || Boolean(this.audioVars.audioFile);
  }

  /** Ends a recording that still runs. False when there is none in the end. */
  async finish(): Promise<boolean> {
    this.audioVars.endRecording?.();
    await when(() => !this.isBusy);
    return this.hasSound;
  }
}
