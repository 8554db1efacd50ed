import { AssetOrigin } from "../../core/assets/asset_data";
import { deviceInfo } from "../../core/environment/device_info";
import { prepareTranscoding } from "../transcoding/transcode_to_mp3";
import { getAudioFileData } from "./audio_file_data";
import { openInputs, stopTracks } from "./open_inputs";
import sampleRecorderUrl from "./sample_recorder.worklet?worker&url";
import type { UnfinishedVoice } from "./recording_device";
import type { VoiceRecorder, VoiceRecording } from "./voice_recorder";
import { createWavFile } from "./wav_file";

/** An interrupted device answers nothing. */
const LONGEST_END_MS = 1000;
/** Slow devices take a moment until the first sound. */
const LONGEST_START_MS = 5000;

/** Keeps what the microphone hears, sample by sample: browsers themselves record only in forms that not all can play. */
export class WebVoiceRecorder implements VoiceRecorder {
  onInterrupted?: () => void;
  #recording: Recording | undefined;

  async isSupported(): Promise<boolean> {
    return deviceInfo.hasUserMedia && "AudioWorkletNode" in globalThis;
  }

  async prepare(signal: AbortSignal): Promise<void> {
    // Made before anything is waited for: browsers let sounds begin only right after a press.
    const context = new AudioContext();
    try {
      const stream = await openInputs({ audio: true }, signal);
      await context.audioWorklet.addModule(sampleRecorderUrl);
      signal.throwIfAborted();
      // While somebody speaks, the encoder loads.
      prepareTranscoding();
      stream.getAudioTracks()[0]!.addEventListener("ended", () => this.onInterrupted?.());
      const recording = (this.#recording = new Recording(context, stream));
      // A phone call puts it to sleep, and the clock must not go on without a sound.
      context.addEventListener("statechange", () => {
        if (recording.isListening && context.state !== "running") this.onInterrupted?.();
      });
    } catch (error) {
      void context.close();
      throw error;
    }
  }

  async start(): Promise<void> {
    await this.#recording?.listen();
  }

  async pause(): Promise<void> {
    this.#recording?.rest();
  }

  async resume(): Promise<void> {
    await this.#recording?.listen();
  }

  async stop(): Promise<VoiceRecording | undefined> {
    const recording = this.#recording;
    if (!recording) return undefined;
    const { sampleRate } = recording.context;
    try {
      const samples = await recording.finish();
      const length = samples.reduce((total, part) => total + part.length, 0);
      if (!length) return undefined;
      const file = createWavFile(samples, sampleRate);
      const asset = await getAudioFileData(file, "audio/mp3", AssetOrigin.AudioRecording);
      return { ...asset, audioUrl: asset.assetUrl, duration: length / sampleRate, sampleRate };
    } finally {
      // The recording is worth more than a tidy end.
      this.cancel().catch(() => {});
    }
  }

  readSoFar(): UnfinishedVoice | undefined {
    const { sampleRate } = this.#recording?.context ?? {};
    return sampleRate ? { file: createWavFile(this.#recording!.samples, sampleRate), sampleRate } : undefined;
  }

  async cancel(): Promise<void> {
    const recording = this.#recording;
    this.#recording = undefined;
    await recording?.close();
  }
}

class Recording {
  isListening = false;
  readonly samples: Int16Array<ArrayBuffer>[] = [];
  readonly #source: MediaStreamAudioSourceNode;
  readonly #recorder: AudioWorkletNode;
  #onSound = () => {};
  #onEnd = () => {};

  constructor(
    readonly context: AudioContext,
    stream: MediaStream,
  ) {
    this.#source = context.createMediaStreamSource(stream);
    this.#recorder = new AudioWorkletNode(context, "sample-recorder", {
      numberOfOutputs: 0,
      // Mixes what a stereo microphone hears.
      channelCount: 1,
      channelCountMode: "explicit",
    });
    this.#recorder.port.onmessage = ({ data }: MessageEvent<Int16Array<ArrayBuffer> | null>) => {
      if (!data) return this.#onEnd();
      this.samples.push(data);
      this.#onSound();
    };
  }

  /** Resolves with the first sound. Where there is no loudspeaker, Firefox waits for one and hears nothing. */
  async listen(): Promise<void> {
    this.#source.connect(this.#recorder);
    // Not waited for: some browsers never answer.
    this.context.resume().catch(() => {});
    await new Promise<void>((resolve, reject) => {
      this.#onSound = resolve;
      setTimeout(() => reject(new Error("The microphone gives no sound.")), LONGEST_START_MS);
    });
    this.isListening = true;
  }

  rest(): void {
    this.isListening = false;
    this.#source.disconnect();
  }

  async finish(): Promise<Int16Array<ArrayBuffer>[]> {
    this.rest();
    await new Promise<void>((resolve) => {
      this.#onEnd = resolve;
      setTimeout(resolve, LONGEST_END_MS);
      this.#recorder.port.postMessage("finish");
    });
    return this.samples;
  }

  async close(): Promise<void> {
    stopTracks(this.#source.mediaStream);
    await this.context.close();
  }
}
