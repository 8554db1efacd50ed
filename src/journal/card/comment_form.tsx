import { useEffect, useRef, type KeyboardEvent } from "react";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { Close } from "../../design/icons/close";
import { VoiceFill } from "../../design/icons/voice_fill";
import { MAX_TEXT_LENGTH } from "../../core/records/creation_limits";
import { t } from "../../strings";
import styles from "./comment_form.module.css";

interface CommentFormProps {
  /** Of the person who writes. */
  photoUrl?: string | null;
  /** Somebody without an account: there is no picture, and another field comes first. */
  isVisitor?: boolean;
  takesFocus?: boolean;
  placeholder?: string;
  text: string;
  onChangeText: (text: string) => void;
  canSubmit: boolean;
  isBusy: boolean;
  onSubmit: () => void;
  /** Without it the form stays where it is. */
  onCancel?: () => void;
  /** Says it instead. */
  onRecord?: () => void;
}

/** Enter sends what one has written, Escape gives it up. */
export function CommentForm(props: CommentFormProps) {
  const { placeholder = t("comments:newCommentPlaceholder") } = props;
  const { photoUrl, isVisitor, text, onChangeText, canSubmit, isBusy, onSubmit, onCancel, onRecord } = props;
  const field = useRef<HTMLDivElement>(null);
  const takesFocus = useRef(props.takesFocus ?? !isVisitor);
  useEffect(() => {
    if (!takesFocus.current) return;
    const input = field.current!.querySelector("textarea")!;
    input.focus({ preventScroll: true });
    input.setSelectionRange(input.value.length, input.value.length);
    field.current!.scrollIntoView({ block: "nearest" });
  }, []);
  const submit = () => {
    if (canSubmit && !isBusy) onSubmit();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === "Escape" && onCancel) {
      event.preventDefault();
      onCancel();
    } else if (event.key === "Enter" && !event.shiftKey) {
      event.preventDefault();
      submit();
    }
  };
  return (
    <div ref={field} className={joinClasses(styles.form, "qv-comment-box")}>
      {!isVisitor && <Avatar src={photoUrl} size={36} imageOnly className={styles.photo} />}
      <TextField
        multiline
        fullWidth
        rows={1}
        maxRows={6}
        maxLength={MAX_TEXT_LENGTH}
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        // What is on its way would take along what is written meanwhile.
        readOnly={isBusy}
        onChange={({ target }) => onChangeText(target.value)}
        onKeyDown={onKeyDown}
        className={styles.field}
      />
      <div className={styles.buttons}>
        {onRecord && (
          <IconButton
            aria-label={t("comments:addVoiceComment")}
            disabled={Boolean(text) || isBusy}
            onClick={onRecord}
          >
            <VoiceFill />
          </IconButton>
        )}
        <Button
          variant="contained"
          color="primary"
          size="small"
          className="qv-btn-post-comment"
          disabled={!canSubmit || isBusy}
          onClick={submit}
        >
          {isBusy ? <CircularProgress size={18} color="inherit" /> : t("comments:postComment")}
        </Button>
        {onCancel && (
          <IconButton aria-label={t("comments:cancelPostComment")} onClick={onCancel}>
            <Close size={20} />
          </IconButton>
        )}
      </div>
    </div>
  );
}
