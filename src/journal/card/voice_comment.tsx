/*
 * Records a voice comment in a dialog, sends it and guards it from being lost on the way out. The
 * sound and its state live in a draft outside the component, so a send can go on after this dialog
 * has closed. Sending hands the reply to onSent, while a separate reaction on the draft closes the
 * dialog. The exit button and the Escape key share one path, which asks before it deletes a
 * recording.
 */
import { reaction } from "mobx";
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { accountStore } from "../../core/account/account_store";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { ask } from "../../design/dialogs/ask";
import { dialogStack, type OpenDialog } from "../../design/dialogs/open_dialog";
import { AudioClipRecorder } from "../../media";
import { t } from "../../strings";
import { Waiting } from "../making/waiting";
import { getActingPersonId } from "../records/acting_person";
import { voiceDraftFor } from "../records/voice_draft";
import type { OnSent, VoiceCommentTarget } from "./open_voice_comment";
import styles from "./voice_comment.module.css";

interface VoiceCommentProps {
  target: VoiceCommentTarget;
  onSent: OnSent;
  dialog: OpenDialog;
}

export default observer(function VoiceComment({ target, onSent, dialog }: VoiceCommentProps) {
  const { endpoint, item, userId } = target;
  // The draft is looked up by endpoint, post and person, with the signed-in person standing in
  // when the target names none. The last fallback turns null into undefined.
  const draft = voiceDraftFor(endpoint, item, userId ?? accountStore.personId ?? undefined);
  const { audioVars, kept, canSend, isBusy } = draft;
  // What open returns is handed to React as the cleanup, so it runs when another draft takes its
  // place or the dialog goes. The next effect treats askWhile in the same way.
  useEffect(() => draft.open(), [draft]);
  useEffect(() => dialog.askWhile(() => draft.hasSound), [draft, dialog]);
  // It may have been sent from a recorder that was closed meanwhile.
  useEffect(
    () =>
      reaction(
        () => draft.isBusy,
        (isNowBusy) => {
          // A reaction runs on changes of isBusy, not on mounting. When a send ends with the sound
          // still there, the dialog stays open so that it can be tried again; it closes only once
          // the sound is gone.
          if (!isNowBusy && !draft.hasSound) dialog.dismiss();
        },
      ),
    [draft, dialog],
  );
  // The author is passed as a function, so the draft decides when to look for it. Without a reply
  // onSent isn't called, and nothing here closes the dialog.
  const send = async () => {
    const reply = await draft.send(() => findAuthor(target));
    if (reply) onSent(reply);
  };
  // There are three ways through: a busy or empty draft closes at once, a refused question leaves
  // everything as it was, and an agreed one drops the sound before closing. Dropping comes first
  // because askWhile still watches hasSound.
  const exit = async () => {
    // What is on its way arrives, or is offered here again.
    if (!draft.isBusy && draft.hasSound) {
      const message = "Are you sure you want to go back? Your recording will be deleted.";
      if (!(await ask({ message, ok: "Delete", tone: "DANGER" }))) return;
      draft.drop();
    }
    dialog.dismiss();
  };
  // The listener below is attached once per dialog, yet it has to run the latest exit with the
  // current draft. An effect event gives it that without attaching it anew on each render.
  const leave = useEffectEvent(exit);
  useEffect(() => {
    // In the question about the recording Escape only answers that. It is heard here before the question has gone.
    const onKeyDown = (event: KeyboardEvent) => {
      // Only the topmost dialog answers. While the question is open it stands last in the stack,
      // so this dialog ignores the key.
      if (event.key !== "Escape" || dialogStack.open.at(-1) !== dialog) return;
      // Else the browser would close the question with the same press.
      event.preventDefault();
      void leave();
    };
    // True asks for the capture phase, which comes before handlers deeper in the page. The removal
    // must pass the same flag, or the listener would stay.
    document.addEventListener("keydown", onKeyDown, true);
    return () => document.removeEventListener("keydown", onKeyDown, true);
  }, [dialog]);
  return (
    <>
      <ModalHeader
        title={t("recording:voiceComment")}
        endButton={audioVars.audioFile && <CheckButton disabled={!canSend} onClick={() => void send()} />}
      >
        <ExitButton disableCloseModalGesture onClick={() => void exit()} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        {isBusy && <Waiting>{t("common:uploadingEllipses")}</Waiting>}
        {kept === undefined && !isBusy && <CircularProgress aria-label="Loading" />}
        {/* Gone from the page, it would throw the recording away. */}
        <div hidden={isBusy} className={styles.recorder}>
          {kept !== undefined && (
            <AudioClipRecorder audioVars={audioVars} kept={kept ?? undefined} hideExitRecordingButton />
          )}
        </div>
      </DialogContent>
    </>
  );
});

/**
 * Anonymous details win over everything else, then the target's userId, and last the acting person
 * of the post's class, who is looked up only when needed. If none is found the answer is undefined
 * rather than an object with an empty id.
 */
async function findAuthor({
  item,
  userId,
  anonymousUserInfo,
}: VoiceCommentTarget): Promise<object | undefined> {
  if (anonymousUserInfo) return anonymousUserInfo();
  const user_id = userId ?? (await getActingPersonId(item.class_id));
  return user_id === undefined ? undefined : { user_id };
}
