import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useRef, type KeyboardEvent } from "react";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import { Close } from "../../design/icons/close";
import { VoiceFill } from "../../design/icons/voice_fill";
import { t } from "../../strings";
import type { Draft } from "../records/draft";
import styles from "./comment_form.module.css";

interface CommentFormProps {
  draft: Draft;
  takesFocus?: boolean;
  placeholder?: string;
  /** When it has arrived, or isn't wanted. Without it the form stays where it is. */
  onClose?: (isSent: boolean) => void;
  /** Says it instead. */
  onRecord?: () => void;
}

/** Enter sends what one has written, Escape gives it up. */
export const CommentForm = observer(function CommentForm(props: CommentFormProps) {
  const { draft, placeholder = t("comments:newCommentPlaceholder"), onClose, onRecord } = props;
  const { writer, text, isBusy, canSend } = draft;
  // Before the words of visitors comes the field for their name.
  const takesFocus = useRef(props.takesFocus ?? Boolean(writer));
  const field = useRef<HTMLDivElement>(null);
  const buttons = useRef<HTMLDivElement>(null);
  const height = useRef(0);
  useEffect(() => {
    if (!takesFocus.current) return;
    const input = field.current!.querySelector("textarea")!;
    input.focus({ preventScroll: true });
    input.setSelectionRange(input.value.length, input.value.length);
    field.current!.scrollIntoView({ block: "nearest" });
  }, []);
  // Another form may show the same words, or this one may have been left and opened again meanwhile.
  const closeWhenSent = useEffectEvent((isBusy: boolean) => {
    if (!isBusy && !draft.isBegun) onClose?.(true);
  });
  useEffect(
    () =>
      reaction(
        () => draft.isBusy,
        (isNowBusy) => closeWhenSent(isNowBusy),
      ),
    [draft],
  );
  /** Each new line pushes them down. Whoever only corrects a word further up may have the post in view instead. */
  const keepButtonsInSight = ({ offsetHeight, selectionEnd, textLength }: HTMLTextAreaElement) => {
    const isAtEnd = selectionEnd === textLength;
    if (isAtEnd || offsetHeight > height.current) buttons.current!.scrollIntoView({ block: "nearest" });
    height.current = offsetHeight;
  };
  const submit = () => {
    if (canSend) void draft.send();
  };
  const cancel = () => {
    draft.drop();
    onClose?.(false);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === "Escape" && onClose) {
      event.preventDefault();
      cancel();
    } else if (event.key === "Enter" && !event.shiftKey) {
      event.preventDefault();
      submit();
    }
  };
  return (
    <div ref={field} className={joinClasses(styles.form, "qv-comment-box")}>
      {writer && <Avatar src={writer.profile_photo_url} size={36} imageOnly className={styles.photo} />}
      <TextField
        multiline
        fullWidth
        rows={1}
        maxRows={6}
        maxLength={draft.maxLength}
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        // What is on its way would take along what is written meanwhile.
        readOnly={isBusy}
        onChange={({ target }) => {
          draft.write(target.value);
          keepButtonsInSight(target);
        }}
        onFocus={({ target }) => (height.current = target.offsetHeight)}
        onKeyDown={onKeyDown}
        className={styles.field}
      />
      <div ref={buttons} className={styles.buttons}>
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
          size="small"
          className="qv-btn-post-comment"
          disabled={!canSend}
          onClick={submit}
        >
          {isBusy ? <CircularProgress size={18} color="inherit" /> : t("comments:postComment")}
        </Button>
        {onClose && (
          <IconButton aria-label={t("comments:cancelPostComment")} onClick={cancel}>
            <Close size={20} />
          </IconButton>
        )}
      </div>
    </div>
  );
});
