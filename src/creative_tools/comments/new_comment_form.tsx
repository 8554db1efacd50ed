/*
 * The form for writing a comment or changing one, with a voice recorder if the parent offers
 * addAudioComment. Typed text lives in the words passed in, and onSubmit leaves the sending to the
 * parent. A voice takes its own path: the recorder stands in for the form, then sendVoice prepares
 * the recording, hands it over and asks after a failure whether to try again. Both paths feed
 * isBusy, which locks the field and the sending.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { ApiError, ClientRequestError } from "../../core/api/api_error";
import { getFileExtensionFromMimeType } from "../../core/assets/file_types";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { ask } from "../../design/dialogs/ask";
import { Close } from "../../design/icons/close";
import { CommentFill } from "../../design/icons/comment_fill";
import { VoiceFill } from "../../design/icons/voice_fill";
import {
  AudioCommentRecorder,
  RecordingControlsLayout,
  transcodeToMp3,
  type FinishedVoice,
  type VoiceRecording,
} from "../../media";
import { t as textOf, useText } from "../../strings";
import type { WrittenWords } from "../host";
import styles from "./comments.module.css";

interface Props {
  /**
   * Holds the draft and whether it is being sent. What is typed is written straight to it, so the
   * form has no copy that could differ.
   */
  words: WrittenWords;
  onSubmit: () => void;
  /** Rejects with why it hasn't arrived. */
  addAudioComment?: (voice: FinishedVoice) => Promise<void>;
  /**
   * Hears true when the recorder starts and false when it stops.
   */
  onRecording?: (isRecording: boolean) => void;
  /** For a comment that is there already. */
  onCancel?: () => void;
}

/** What couldn't be sent isn't lost: words stay in the field, and a voice is sent again if one wants. */
export const NewCommentForm = observer(function NewCommentForm({
  words,
  onSubmit,
  addAudioComment,
  onRecording,
  onCancel,
}: Props) {
  const t = useText();
  const { text } = words;
  const sendingVoice = useOneAtATime();
  const isBusy = words.isBusy || sendingVoice.isBusy;
  const [isRecording, setRecording] = useState(false);
  const field = useRef<HTMLDivElement>(null);
  // Being able to cancel is what marks an edit. It makes the form take the focus, which a form for
  // a new comment leaves alone.
  const isEdit = onCancel !== undefined;
  useEffect(() => {
    if (!isEdit) return;
    // After the menu that was open has given the focus back to its button.
    const timer = setTimeout(() => {
      // Relies on the multiline field rendering a textarea. The caret goes to the end, so one can
      // write on from the old text.
      const input = field.current!.querySelector("textarea")!;
      input.focus();
      input.setSelectionRange(input.value.length, input.value.length);
    });
    // If the form goes before the timer fires, field.current would be null inside it.
    return () => clearTimeout(timer);
  }, [isEdit]);

  const sendVoice = async (recording: VoiceRecording, durationMs: number) => {
    let voice: FinishedVoice | undefined;
    // Runs until the voice has arrived or the person gives up. The prepared voice is kept between
    // rounds: if transcoding works and the upload fails, a second try repeats just the upload. If
    // transcoding itself fails, voice is still undefined and the next round starts there.
    for (let isWanted = true; isWanted;) {
      try {
        voice ??= await finishVoice(recording, durationMs);
        // Must have been passed in: the recorder is reached through a button that shows only with
        // it.
        await addAudioComment!(voice);
        isWanted = false;
      } catch (error) {
        // Answering no ends the loop, and the recording is gone.
        isWanted = await isWantedAgain(error);
      }
    }
  };
  const submit = () => {
    // The Enter key comes here without passing the button, so a busy form has to be checked for
    // again. A draft of nothing but spaces is dropped instead of sent, though the button is
    // enabled for it.
    if (isBusy) return;
    if (text.trim()) onSubmit();
    else words.drop();
  };

  if (isRecording) {
    return (
      <AudioCommentRecorder
        layout={RecordingControlsLayout.COMPACT}
        cancelRecording={() => setRecording(false)}
        submitRecording={(recording, duration) => {
          // Brings the form back first, so that it shows as busy while the voice is prepared and
          // sent.
          setRecording(false);
          void sendingVoice.run(() => sendVoice(recording, duration));
        }}
        onStartRecording={() => onRecording?.(true)}
        onStopRecording={() => onRecording?.(false)}
      />
    );
  }
  return (
    <Form className={styles.form} onSubmit={submit}>
      <div ref={field} className={styles.field}>
        <TextField
          multiline
          fullWidth
          rows={1}
          maxRows={4}
          maxLength={words.maxLength}
          aria-label={t("comments:newCommentPlaceholder")}
          placeholder={t("comments:newCommentPlaceholder")}
          value={text}
          disabled={isBusy}
          onChange={({ target }) => words.write(target.value)}
          onKeyDown={(event) => {
            // Enter sends, with or without Shift, and preventDefault keeps the line break out of
            // the text.
            if (event.key !== "Enter") return;
            event.preventDefault();
            submit();
          }}
        />
      </div>
      <Button
        type="submit"
        variant="contained"
        testId=":post-comment-btn"
        startIcon={<CommentFill size={20} />}
        isBusy={isBusy}
        disabled={!text}
      >
        {t("comments:postComment")}
      </Button>
      {addAudioComment && (
        <IconButton
          aria-label={t("comments:addVoiceComment")}
          testId=":add-voice-comment"
          disabled={isBusy || text !== ""}
          onClick={() => setRecording(true)}
        >
          <VoiceFill size={20} />
        </IconButton>
      )}
      {onCancel && (
        <IconButton
          aria-label={t("comments:cancelPostComment")}
          testId=":cancel-post-comment"
          onClick={onCancel}
        >
          <Close size={20} />
        </IconButton>
      )}
    </Form>
  );
});

/** The phone app records in a form that can be heard everywhere. */
async function finishVoice(
  { file, mimeType, sampleRate }: VoiceRecording,
  audioTimer: number,
): Promise<FinishedVoice> {
  // An unknown type counts as mp3. m4a is passed on untouched, as is a recording without a sample
  // rate. Others are transcoded, even one that is called mp3 already, and audioFormat keeps the
  // extension found here.
  const audioFormat = getFileExtensionFromMimeType(mimeType) ?? "mp3";
  const isFinished = audioFormat === "m4a" || !sampleRate;
  return { audioFile: isFinished ? file! : await transcodeToMp3(file!, sampleRate), audioTimer, audioFormat };
}

function isWantedAgain(error: unknown): Promise<boolean> {
  // What fails in transcoding needn't be an ApiError. Wrapping it gives the dialog a title and a
  // message in that case too.
  const { uiTitle, uiMessage } = error instanceof ApiError ? error : new ClientRequestError(error);
  return ask({ title: uiTitle, message: uiMessage, ok: textOf("common:retryButtonTitle"), isOverWork: true });
}
