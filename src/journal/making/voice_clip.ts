import { observable, when } from "mobx";
import { readFileAsDataUrl } from "../../core/assets/asset_data";
import type { AudioVars } from "../../media";
import type { ItemEditorData } from "../records/item_editor_data";
import type { NoteDraft } from "../unfinished/unfinished_post";

type Voice = Pick<ItemEditorData, "audio" | "audioTime">;

/** What the voice recorder and the post tell each other. */
export class VoiceClip {
  readonly audioVars: AudioVars = observable({}, {}, { deep: false });
  /** As it was read last: while it becomes an MP3, the recorder has it no more. */
  #unfinished: NoteDraft["unfinishedVoice"];

  get isRecording(): boolean {
    return Boolean(this.audioVars.recordingAudio);
  }

  get #isBusy(): boolean {
    return this.isRecording || Boolean(this.audioVars.loadingAudio);
  }

  get hasSound(): boolean {
    return this.#isBusy || Boolean(this.audioVars.audioFile);
  }

  /** Ends a recording that still runs, and hands over what there is. */
  async take(): Promise<Voice | undefined> {
    this.audioVars.endRecording?.();
    await when(() => !this.#isBusy);
    const voice = await this.read();
    this.forget();
    return voice;
  }

  async read(): Promise<Voice | undefined> {
    const { audioFile, audioTimer = 0 } = this.audioVars;
    return audioFile
      ? { audio: await readFileAsDataUrl(audioFile), audioTime: audioTimer / 1000 }
      : undefined;
  }

  /** For whom the end may come too late. */
  readUnfinished(): NoteDraft["unfinishedVoice"] {
    if (!this.#isBusy) return undefined;
    this.#unfinished = this.audioVars.readSoFar?.() ?? this.#unfinished;
    return this.#unfinished;
  }

  forget(): void {
    this.#unfinished = undefined;
    this.audioVars.audioFile = null;
  }
}
