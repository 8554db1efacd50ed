import { when } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { Button } from "../../../design/core/button";
import { GrowingField } from "../../../design/core/growing_field";
import { IconButton } from "../../../design/core/icon_button";
import { Attachment } from "../../../design/icons/attachment";
import { TimeClock } from "../../../design/icons/time_clock";
import { Send } from "../../../design/icons/send";
import { tellApiError } from "../../../design/dialogs/tell_api_error";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import { scheduleRequest } from "../../conversations/scheduling";
import type { Draft } from "../../drafts/draft";
import type { Item } from "../../graphql/records";
import { AttachmentBar, useAttachedItem } from "../attachment/attachment_bar";
import { openScheduleDialog } from "../dialogs";
import { mayLeave } from "../schedule/may_leave";
import { useAboveKeyboard } from "../frame/above_keyboard";
import type { ChosenTime } from "../schedule/schedule_dialog";
import styles from "./message_composer.module.css";

interface MessageComposerProps {
  draft: Draft;
  onSend: (text: string, item?: Item | null) => void;
  /** It changes a message that was sent. */
  isEditing?: boolean;
  onCancel?: () => void;
  placeholder?: string;
  autoFocus?: boolean;
  disabled?: boolean;
  /** Nobody to send it to yet. */
  isSendButtonDisabled?: boolean;
  /** For what is new: all of it can be seen. */
  isUnlimited?: boolean;
  /** Makes a post to go with it. */
  onAttach: () => void;
  /** Resolves to its conversation once the service has taken it. Without it nothing can be sent later. */
  onSchedule?: (
    text: string,
    item: Item | null | undefined,
    scheduledTime: string,
  ) => Promise<string | undefined>;
  /** To whom it goes, for the events. */
  messageDetails?: Record<string, unknown>;
  onFocusChange?: (isFocused: boolean) => void;
}

/** Where one writes. Enter begins a new line; only the button sends. */
export const MessageComposer = observer(function MessageComposer(props: MessageComposerProps) {
  const { draft, onSend, isEditing, onCancel, placeholder, autoFocus, disabled } = props;
  const { onSchedule, messageDetails, onFocusChange } = props;
  const isWidescreen = useIsWidescreen();
  const field = useRef<HTMLTextAreaElement>(null);
  const [isFocused, setFocused] = useState(false);
  const item = useAttachedItem(draft);
  // A post that isn't here yet would be missing.
  const isEmpty = draft.itemId ? !item : !draft.text.trim();
  const isBlocked = disabled || draft.isOnItsWay || props.isSendButtonDisabled || isEmpty;
  const [chosenTime] = useState<ChosenTime>({});
  const details = { ...messageDetails, textLength: draft.text.length, hasAttachment: Boolean(item) };
  const openSchedule = async () => {
    draft.hold();
    const dialog = openScheduleDialog({
      chosen: chosenTime,
      isAnnouncement: messageDetails?.messageType === "announcement",
      messageDetails: details,
      request: scheduleRequest,
      schedule: async (time) => {
        const id = await draft.send(() => onSchedule!(draft.text, item, time));
        return id !== undefined;
      },
    });
    // What is on its way can't be waved away, unless it is stuck.
    dialog.onEscape = () => mayLeave(scheduleRequest) && dialog.dismiss();
    await dialog.closed;
    const wasStuck = scheduleRequest.isLoading;
    await when(() => !scheduleRequest.isLoading);
    const { error } = scheduleRequest;
    // The next time it opens without what made somebody give up.
    if (error) scheduleRequest.forget();
    if (error && wasStuck) void tellApiError(error);
  };
  useEffect(() => {
    const element = field.current!;
    // Whoever searches or filters the list goes on there, though what is found first opens by itself.
    if (!autoFocus || document.activeElement?.closest("search")) return;
    // A message that is being changed may stand out of sight.
    element.focus({ preventScroll: !isEditing });
    element.setSelectionRange(element.value.length, element.value.length);
  }, [autoFocus, isEditing, draft]);

  // A message may be changed wherever it stands.
  useAboveKeyboard(Boolean(isEditing) && isFocused, () =>
    field.current?.scrollIntoView({ behavior: "smooth", block: "center" }),
  );

  const maxRows = props.isUnlimited
    ? undefined
    : isWidescreen
      ? 8
      : isEditing
        ? 3
        : isFocused
          ? undefined
          : 1;
  const send = () => {
    onSend(draft.text, item);
    if (!isEditing) field.current?.focus();
  };
  return (
    <div className={styles.composer}>
      {draft.itemId && <AttachmentBar draft={draft} item={item} isEditing={isEditing} />}
      <GrowingField
        ref={field}
        className={styles.text}
        dir="auto"
        data-testid=":msg-input-text"
        aria-label={placeholder ?? t("messaging:sendMessagePlaceholder")}
        placeholder={placeholder}
        value={draft.text}
        disabled={disabled}
        readOnly={draft.isOnItsWay}
        rows={1}
        style={{ maxHeight: maxRows && `${maxRows}lh` }}
        onChange={({ target }) => draft.write({ text: target.value })}
        onFocus={() => {
          setFocused(true);
          onFocusChange?.(true);
        }}
        onBlur={({ target }) => {
          setFocused(false);
          onFocusChange?.(false);
          if (!isWidescreen) target.scrollTop = 0;
        }}
      />
      {/* The field keeps the focus: else it would shrink under the finger, and the press would miss. */}
      {/* eslint-disable-next-line jsx-a11y/no-static-element-interactions -- its buttons are what one presses */}
      <div className={styles.buttons} onMouseDown={(event) => event.preventDefault()}>
        <IconButton
          aria-label={t("messaging:addAttachment")}
          instrument="clickAddAttachment"
          testId=":add-messaging-attachment"
          disabled={disabled || draft.isOnItsWay || draft.itemId !== undefined}
          onClick={props.onAttach}
        >
          <Attachment />
        </IconButton>
        <div className={styles.end}>
          {/* A post that has changed can only be saved. Once it is taken off, there may be nothing to save. */}
          {onCancel && (!draft.itemUpdated || (!draft.itemId && isEmpty)) && (
            <Button
              variant="outlined"
              instrument="cancelSend"
              testId=":message-composer-cancel-send-btn"
              disabled={disabled}
              onClick={onCancel}
            >
              {t("common:cancelButtonTitle")}
            </Button>
          )}
          {onSchedule && (
            <Button
              variant="outlined"
              startIcon={<TimeClock size={20} />}
              instrument="startSchedulingMessage"
              eventProperties={details}
              testId=":msg-schedule-message"
              disabled={isBlocked}
              onClick={() => void openSchedule()}
            >
              {t("messaging:schedule")}
            </Button>
          )}
          <Button
            variant="contained"
            eventProperties={details}
            instrument={isEditing ? "editMessage" : "send"}
            testId=":msg-send-message"
            startIcon={!isEditing && <Send size={20} />}
            disabled={isBlocked}
            onClick={send}
          >
            {isEditing ? t("common:save") : t("messaging:send")}
          </Button>
        </div>
      </div>
    </div>
  );
});
