import { observable, runInAction } from "mobx";
import { getFileExtensionFromMimeType } from "../../core/assets/file_types";
import { loggingService } from "../../core/logging/logging_service";
import { ask } from "../../design/dialogs/ask";
import type { UnfinishedVoice } from "../recording/recording_device";
import type { VoiceRecording } from "../recording/voice_recorder";
import { transcodeToMp3 } from "../transcoding/transcode_to_mp3";

/** Shared with the screen: make it observable. */
export interface AudioVars {
  recordingAudio?: boolean;
  /** For somebody who moves on while the recorder runs. */
  endRecording?: () => void;
  /** For somebody who keeps the voice before it is finished. */
  readSoFar?: () => UnfinishedVoice | undefined;
  /** The recording becomes an MP3. */
  loadingAudio?: boolean;
  /** Whole percent of that. */
  progress?: number;
  /** To upload. */
  audioFile?: Blob | null;
  /** Milliseconds. */
  audioTimer?: number;
  /** The ending for the file's name. */
  audioFormat?: string;
  /** Only while there is something to cancel. */
  cancelConvertToMp3?: () => void;
}

/** A recording that is ready to go up. */
export type FinishedVoice = Required<Pick<AudioVars, "audioTimer" | "audioFormat">> & { audioFile: Blob };

const NOTHING: AudioVars = {
  audioTimer: 0,
  audioFile: null,
  recordingAudio: false,
  loadingAudio: false,
  progress: 0,
};

/** A voice from the press that records it to the file that goes up. */
export class AudioClip {
  /** Where a player finds it. */
  @observable accessor url: string | undefined;

  constructor(private readonly vars: AudioVars) {}

  /** Begins with what was recorded before, if anything. */
  open(kept?: FinishedVoice): () => void {
    if (kept) this.#finish(kept.audioFile, kept.audioTimer, kept.audioFormat);
    else this.clear();
    return () => {
      this.vars.cancelConvertToMp3?.();
      this.#forgetUrl();
    };
  }

  readonly record = (): void => this.#update({ recordingAudio: true, loadingAudio: false });

  readonly giveUp = (): void => this.#update({ recordingAudio: false, loadingAudio: false });

  readonly submit = async (recording: VoiceRecording, duration: number): Promise<void> => {
    const file = recording.file!;
    const { sampleRate } = recording;
    if (file.type !== "audio/wav" || !sampleRate) {
      this.#finish(file, duration, getFileExtensionFromMimeType(file.type) ?? "");
      return;
    }
    const conversion = new AbortController();
    const cancelConvertToMp3 = () => conversion.abort();
    this.#update({ recordingAudio: false, loadingAudio: true, progress: 0, cancelConvertToMp3 });
    try {
      const mp3 = await transcodeToMp3(file, sampleRate, {
        signal: conversion.signal,
        onProgress: (progress) => this.#update({ progress: Math.floor(100 * progress) }),
      });
      this.#finish(mp3, duration, "mp3");
    } catch (error) {
      if (conversion.signal.aborted) return;
      loggingService.error("A recording could not be turned into MP3", { error });
      // It can be played all the same.
      this.#finish(file, duration, "wav");
    }
  };

  readonly remove = async (): Promise<void> => {
    if (await ask({ message: "Delete this recording?", ok: "Delete", tone: "DANGER" })) this.clear();
  };

  readonly clear = (): void => {
    this.#forgetUrl();
    this.#update(NOTHING);
  };

  #finish(audioFile: Blob, audioTimer: number, audioFormat: string): void {
    runInAction(() => {
      this.url = URL.createObjectURL(audioFile);
      this.#update({
        ...NOTHING,
        audioFile,
        audioTimer,
        audioFormat,
        cancelConvertToMp3: undefined,
      });
    });
  }

  #forgetUrl(): void {
    if (this.url) URL.revokeObjectURL(this.url);
    this.url = undefined;
  }

  #update(changes: AudioVars): void {
    runInAction(() => Object.assign(this.vars, changes));
  }
}
