import { observable, observableRef, reaction, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { loggingService } from "../../core/logging/logging_service";
import { keptWith } from "../../core/utils/kept_with";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import type { AudioVars, FinishedVoice } from "../../media";
import type { Post } from "./posts";
import { begunVoices, sendVoice, voicePlace, type VoiceReply } from "./voice_comments";

/** How often a recording is kept that goes on. */
const KEEP_MS = 5000;

const report = (error: unknown) => loggingService.warn("A voice could not be kept", { error });

/**
 * A voice that becomes a comment or a note. It is kept for whoever speaks until it has arrived or is thrown away, and a
 * recorder that is opened while it is on its way shows that.
 */
export class VoiceDraft {
  readonly audioVars: AudioVars = observable({}, {}, { deep: false });
  /** With what the recorder begins: null for nothing, undefined until that is known. */
  @observableRef accessor kept: FinishedVoice | null | undefined;
  readonly #sending = new OneAtATime();
  /** The file that the device has already. */
  #keptFile: Blob | null | undefined;

  constructor(
    private readonly endpoint: string,
    private readonly item: Post,
    private readonly speakerId: string | undefined,
  ) {}

  get #place(): string {
    return voicePlace(this.endpoint, this.item.item_id);
  }

  get #finished(): FinishedVoice | undefined {
    const { audioFile, audioTimer = 0, audioFormat = "" } = this.audioVars;
    return audioFile ? { audioFile, audioTimer, audioFormat } : undefined;
  }

  /** For a recorder that opens. Answers what ends the keeping. */
  open(): () => void {
    if (this.isBusy) this.kept = this.#finished;
    else void this.#find();
    const stop = reaction(
      () => this.kept !== undefined && this.audioVars.audioFile,
      (audioFile) => {
        const isKnown = audioFile === false || audioFile === undefined || audioFile === this.#keptFile;
        if (!isKnown) this.#keep(this.#finished);
      },
    );
    const timer = setInterval(this.#keepSoFar, KEEP_MS);
    return () => {
      clearInterval(timer);
      stop();
    };
  }

  async #find(): Promise<void> {
    this.kept = undefined;
    const kept = this.speakerId
      ? await begunVoices.get(this.speakerId, this.#place).catch(report)
      : undefined;
    this.#keptFile = kept?.audioFile ?? null;
    this.kept = kept ?? null;
  }

  #keep(voice: FinishedVoice | undefined): void {
    this.#keptFile = voice?.audioFile ?? null;
    if (!this.speakerId) return;
    const isKept = voice
      ? begunVoices.save(voice, this.speakerId, this.#place)
      : begunVoices.remove(this.speakerId, this.#place);
    isKept.catch(report);
  }

  /** A tablet may end the page while somebody still speaks. */
  readonly #keepSoFar = (): void => {
    const { recordingAudio, readSoFar } = this.audioVars;
    const voice = recordingAudio ? readSoFar?.() : undefined;
    if (!voice) return;
    const { file, sampleRate } = voice;
    // Each sample has two bytes.
    this.#keep({ audioFile: file, audioTimer: (1000 * file.size) / 2 / sampleRate, audioFormat: "wav" });
  };

  /** It has arrived, or isn't wanted any more. */
  readonly drop = (): void => {
    this.#keep(undefined);
    const nothing: AudioVars = { audioFile: null, recordingAudio: false, loadingAudio: false };
    runInAction(() => Object.assign(this.audioVars, nothing));
  };

  get isBusy(): boolean {
    return this.#sending.isBusy;
  }

  get canSend(): boolean {
    const { audioFile, loadingAudio, recordingAudio } = this.audioVars;
    return Boolean(audioFile) && !loadingAudio && !recordingAudio && !this.isBusy;
  }

  get hasSound(): boolean {
    const { audioFile, recordingAudio, loadingAudio } = this.audioVars;
    return Boolean(audioFile ?? (recordingAudio || loadingAudio));
  }

  /** Nothing when it hasn't arrived: then it stays, to be sent again, and its speaker has been told why. */
  send(findAuthor: () => Promise<object | undefined>): Promise<VoiceReply | undefined> {
    return this.#sending.run(async () => {
      const [voice, author] = [this.#finished, await findAuthor()];
      if (!voice || !author) return undefined;
      const reply = await orTell(sendVoice(this.endpoint, this.item, author, voice, this.speakerId));
      if (reply) this.drop();
      return reply;
    });
  }
}

const drafts = keptWith<VoiceDraft>();

export const voiceDraftFor = (endpoint: string, item: Post, speakerId: string | undefined): VoiceDraft =>
  drafts(item, `${speakerId} ${endpoint}`, () => new VoiceDraft(endpoint, item, speakerId));
