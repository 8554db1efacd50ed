import { observable, observableRef, reaction, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { accountStore } from "../../core/account/account_store";
import { loggingService } from "../../core/logging/logging_service";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask } from "../../design/dialogs/ask";
import { dialogStack, type OpenDialog } from "../../design/dialogs/open_dialog";
import { AudioClipRecorder, type AudioVars, type FinishedVoice } from "../../media";
import { t } from "../../strings";
import { getActingPersonId } from "../records/acting_person";
import { begunVoices, sendVoice, voicePlace } from "../records/voice_comments";
import type { OnSent, VoiceCommentTarget } from "./open_voice_comment";
import styles from "./voice_comment.module.css";

/** How often a recording is kept that goes on. */
const KEEP_MS = 5000;

/** A recording that becomes a comment. It is kept for whoever speaks until it has arrived or is thrown away. */
class VoiceCommentController {
  readonly audioVars: AudioVars = observable({}, {}, { deep: false });
  readonly uploading = new OneAtATime();
  /** What was recorded on an earlier page; null when nothing was. */
  @observableRef accessor kept: FinishedVoice | null | undefined;
  #keep = (_voice: FinishedVoice | undefined): void => {};

  constructor(
    private readonly target: VoiceCommentTarget,
    private readonly onSent: OnSent,
    private readonly dialog: OpenDialog,
  ) {}

  /** Answers what ends the keeping. */
  start(): () => void {
    const { endpoint, item } = this.target;
    const personId = this.#speaker;
    const place = voicePlace(endpoint, item);
    const report = (error: unknown) => loggingService.warn("A voice could not be kept", { error });
    this.#keep = (voice) => {
      if (!personId) return;
      const kept = voice ? begunVoices.save(voice, personId, place) : begunVoices.remove(personId, place);
      kept.catch(report);
    };
    void (personId ? begunVoices.get(personId, place) : Promise.resolve(undefined))
      .catch(report)
      .then((kept) => runInAction(() => (this.kept = kept ?? null)));
    const stop = reaction(
      () => this.kept !== undefined && this.audioVars.audioFile,
      (audioFile) => {
        const { audioTimer = 0, audioFormat = "" } = this.audioVars;
        if (audioFile) this.#keep({ audioFile, audioTimer, audioFormat });
        else if (audioFile === null) this.#keep(undefined);
      },
    );
    const timer = setInterval(this.#keepSoFar, KEEP_MS);
    return () => {
      clearInterval(timer);
      stop();
    };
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
  #forget(): void {
    this.#keep(undefined);
    // The recorder may still run for a moment.
    this.#keep = () => {};
    runInAction(() => (this.audioVars.audioFile = null));
  }

  get canSend(): boolean {
    const { audioFile, loadingAudio, recordingAudio } = this.audioVars;
    return Boolean(audioFile) && !loadingAudio && !recordingAudio && !this.uploading.isBusy;
  }

  get hasSound(): boolean {
    const { audioFile, recordingAudio, loadingAudio } = this.audioVars;
    return Boolean(audioFile ?? (recordingAudio || loadingAudio));
  }

  get #speaker(): string | undefined {
    return this.target.userId ?? accountStore.personId ?? undefined;
  }

  leave = async (): Promise<void> => {
    // What is on its way arrives, or is offered here again.
    if (this.uploading.isBusy) {
      this.dialog.dismiss();
      return;
    }
    const message = "Are you sure you want to go back? Your recording will be deleted.";
    if (this.hasSound && !(await ask({ message, ok: "Delete", tone: "DANGER" }))) return;
    this.#forget();
    this.dialog.dismiss();
  };

  async #findAuthor(): Promise<object | undefined> {
    const { item, userId } = this.target;
    const user_id = userId ?? (await getActingPersonId(item.class_id));
    return user_id === undefined ? undefined : { user_id };
  }

  addAudioComment = async (): Promise<void> => {
    const { item, endpoint, anonymousUserInfo } = this.target;
    const { audioFile, audioTimer = 0, audioFormat = "" } = this.audioVars;
    if (!audioFile) return;
    const reply = await this.uploading.run(async () => {
      const author = anonymousUserInfo ? await anonymousUserInfo() : await this.#findAuthor();
      const voice = { audioFile, audioTimer, audioFormat };
      const key = this.#speaker && (await begunVoices.nameSending(this.#speaker, voicePlace(endpoint, item)));
      return author && orTell(sendVoice(endpoint, item, author, voice, key));
    });
    // The recording stays, to be sent again.
    if (!reply) return;
    this.#forget();
    this.dialog.dismiss();
    this.onSent(reply);
  };
}

interface VoiceCommentProps {
  target: VoiceCommentTarget;
  onSent: OnSent;
  dialog: OpenDialog;
}

export default observer(function VoiceComment({ target, onSent, dialog }: VoiceCommentProps) {
  const [controller] = useState(() => new VoiceCommentController(target, onSent, dialog));
  const { audioVars, canSend, uploading } = controller;
  useEffect(() => controller.start(), [controller]);
  useEffect(() => dialog.askWhile(() => controller.hasSound), [controller, dialog]);
  const leave = useEffectEvent(controller.leave);
  useEffect(() => {
    // In the question about the recording Escape only answers that. It is heard here before the question has gone.
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== "Escape" || dialogStack.open.at(-1) !== dialog) return;
      // Else the browser would close the question with the same press.
      event.preventDefault();
      void leave();
    };
    document.addEventListener("keydown", onKeyDown, true);
    return () => document.removeEventListener("keydown", onKeyDown, true);
  }, [dialog]);
  return (
    <>
      <ModalHeader
        title={t("recording:voiceComment")}
        endButton={
          audioVars.audioFile && (
            <CheckButton disabled={!canSend} onClick={() => void controller.addAudioComment()} />
          )
        }
      >
        <ExitButton disableCloseModalGesture onClick={() => void controller.leave()} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        {uploading.isBusy && (
          <output className={styles.busy}>
            <CircularProgress aria-hidden />
            {t("common:uploadingEllipses")}
          </output>
        )}
        {/* Gone from the page, it would throw the recording away. */}
        <div hidden={uploading.isBusy} className={styles.recorder}>
          {controller.kept !== undefined && (
            <AudioClipRecorder
              audioVars={audioVars}
              kept={controller.kept ?? undefined}
              hideExitRecordingButton
            />
          )}
        </div>
      </DialogContent>
    </>
  );
});
