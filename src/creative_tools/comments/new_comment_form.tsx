import { useEffect, useRef, useState } from "react";
import type { ApiError } from "../../core/api/api_error";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { ask } from "../../design/dialogs/ask";
import { Close } from "../../design/icons/close";
import { CommentFill } from "../../design/icons/comment_fill";
import { VoiceFill } from "../../design/icons/voice_fill";
import { AudioCommentRecorder, RecordingControlsLayout, type VoiceRecording } from "../../media";
import { t as textOf, useText } from "../../strings";
import { tellFailure, type CommentActionResult } from "./comment_actions";
import styles from "./comments.module.css";

interface Props {
  text: string;
  onChangeText: (text: string) => void;
  addComment: (text: string) => Promise<CommentActionResult>;
  addAudioComment?: (recording: VoiceRecording, durationMs: number) => Promise<CommentActionResult>;
  onRecording?: (isRecording: boolean) => void;
  /** For a comment that is there already. */
  onCancel?: () => void;
}

/** What couldn't be sent isn't lost: words stay in the field, and a voice is sent again if one wants. */
export function NewCommentForm({
  text,
  onChangeText,
  addComment,
  addAudioComment,
  onRecording,
  onCancel,
}: Props) {
  const t = useText();
  const [isSubmitting, setSubmitting] = useState(false);
  const [isRecording, setRecording] = useState(false);
  const field = useRef<HTMLDivElement>(null);
  const isEdit = onCancel !== undefined;
  useEffect(() => {
    if (!isEdit) return;
    // After the menu that was open has given the focus back to its button.
    const timer = setTimeout(() => {
      const input = field.current!.querySelector("textarea")!;
      input.focus();
      input.setSelectionRange(input.value.length, input.value.length);
    });
    return () => clearTimeout(timer);
  }, [isEdit]);

  const send = async (request: () => Promise<CommentActionResult>) => {
    setSubmitting(true);
    const result = await request();
    if (!result.open) return;
    setSubmitting(false);
    if (result.error) void tellFailure(result.error);
  };
  const sendVoice = async (recording: VoiceRecording, durationMs: number) => {
    setSubmitting(true);
    let result = await addAudioComment!(recording, durationMs);
    while (result.error && result.open && (await isWantedAgain(result.error))) {
      result = await addAudioComment!(recording, durationMs);
    }
    if (result.open) setSubmitting(false);
  };
  const submit = () => {
    if (isSubmitting) return;
    if (text.trim()) {
      void send(async () => {
        const result = await addComment(text);
        if (!result.error) onChangeText("");
        return result;
      });
    } else onChangeText("");
  };

  if (isRecording) {
    return (
      <AudioCommentRecorder
        layout={RecordingControlsLayout.COMPACT}
        cancelRecording={() => setRecording(false)}
        submitRecording={(recording, duration) => {
          setRecording(false);
          void sendVoice(recording, duration);
        }}
        onStartRecording={() => onRecording?.(true)}
        onStopRecording={() => onRecording?.(false)}
      />
    );
  }
  return (
    <form
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault();
        submit();
      }}
    >
      <div ref={field} className={styles.field}>
        <TextField
          multiline
          fullWidth
          rows={1}
          maxRows={4}
          aria-label={t("comments:newCommentPlaceholder")}
          placeholder={t("comments:newCommentPlaceholder")}
          value={text}
          disabled={isSubmitting}
          onChange={({ target }) => onChangeText(target.value)}
          onKeyDown={(event) => {
            // The key may only accept a word that is being put together.
            if (event.key !== "Enter" || event.nativeEvent.isComposing) return;
            event.preventDefault();
            submit();
          }}
        />
      </div>
      <Button
        type="submit"
        variant="contained"
        color="primary"
        testId=":post-comment-btn"
        startIcon={isSubmitting ? <CircularProgress size={24} /> : <CommentFill size={20} />}
        disabled={isSubmitting || !text}
      >
        {t("comments:postComment")}
      </Button>
      {addAudioComment && (
        <IconButton
          aria-label={t("comments:addVoiceComment")}
          testId=":add-voice-comment"
          disabled={isSubmitting || text !== ""}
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
    </form>
  );
}

function isWantedAgain({ uiTitle, uiMessage }: ApiError): Promise<boolean> {
  return ask({ title: uiTitle, message: uiMessage, ok: textOf("common:retryButtonTitle"), isOverWork: true });
}
