/*
 * Shows the private notes of a post in a dialog, below a small picture of it, with a field for new
 * ones. The list, the drafts and the rights all come from the controller that `notesOn` keeps for
 * the post; the only state here is what scrolling needs. Each note is either read or edited in
 * place, depending on the controller's `editedId`.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { AudioPlayer } from "../../console/elements/audio_player";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import type { PrivateNote, Size } from "../../core/records/item";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { DialogContent } from "../../design/core/dialog";
import { Linkify } from "../../design/text/linkify";
import { dayjs, t } from "../../strings";
import { CommentForm } from "../card/comment_form";
import type { Post } from "../records/posts";
import styles from "./private_notes.module.css";
import { notesOn, type PrivateNotesController } from "./private_notes_controller";

interface PrivateNotesProps {
  item: Post;
}

export default observer(function PrivateNotes({ item }: PrivateNotesProps) {
  // The initialiser runs on the first render only. `notesOn` starts a reload for a post it knows,
  // so a plain call here would do that on every render. It also means that another `item` needs a
  // fresh mount.
  const [controller] = useState(() => notesOn(item));
  const { notes } = controller;
  const end = useRef<HTMLDivElement>(null);
  const count = notes.value?.length ?? 0;
  // A ref and not state, since remembering the count must not cause another render.
  const shown = useRef(0);
  useEffect(() => {
    // Scrolls only when the list has grown. From 0 to 3 on loading and from 3 to 4 with a new note
    // it does; from 4 to 3 after a removal it stays put.
    if (count > shown.current) end.current?.scrollIntoView({ behavior: "smooth", block: "nearest" });
    // Also set when the list shrinks: after 4 became 3, the next note makes 4 again and must count
    // as growth.
    shown.current = count;
  }, [count]);
  return (
    <>
      <ModalHeader title="Private Notes" />
      <DialogContent className={styles.content}>
        {item.main_image_url && (
          <img
            src={item.main_image_url}
            alt=""
            {...shrink(item.main_image_size)}
            className={styles.picture}
          />
        )}
        <p className={styles.hint}>Private notes are only visible to teachers.</p>
        <Show loaded={notes}>
          {(all) => (
            <ul className={styles.notes}>
              {all.map((note) => (
                <Note key={note.private_note_id} note={note} controller={controller} />
              ))}
            </ul>
          )}
        </Show>
        <div ref={end} />
      </DialogContent>
      {notes.value && controller.canWrite && (
        <div className={styles.composer}>
          <CommentForm
            placeholder="Write a private note..."
            draft={controller.newNote}
            onRecord={controller.record}
          />
        </div>
      )}
    </>
  );
});

interface NoteProps {
  note: PrivateNote;
  controller: PrivateNotesController;
}

const Note = observer(function Note({ note, controller }: NoteProps) {
  const { private_note_id: id, type, text, audio_url, author, create_date } = note;
  // There is one `editedId` for the whole list, so opening a second note turns the first back into
  // plain reading.
  if (controller.editedId === id) {
    return (
      <li id={`pn-${id}`} className={styles.edited}>
        <CommentForm
          placeholder="Write a private note..."
          draft={controller.changeOf(note)}
          onClose={controller.stopEditing}
        />
      </li>
    );
  }
  // `create_date` is in seconds and dayjs expects milliseconds, hence the factor below. Only text
  // can be edited, while a recording can just be removed.
  return (
    <li id={`pn-${id}`} className={styles.note}>
      <Avatar src={author.profile_photo_url} size={40} imageOnly />
      <div className={styles.words}>
        <b>{author.display_name}</b>
        {type === "audio" && audio_url ? (
          <AudioPlayer audio={audio_url} className={styles.voice} />
        ) : (
          <p dir="auto" className={styles.text}>
            <Linkify>{text}</Linkify>
          </p>
        )}
        <span className={styles.line}>
          {dayjs(create_date * 1000).fromNow()}
          {controller.isOwn(note) && type === "text" && (
            <ButtonBase className={styles.action} onClick={() => controller.edit(note)}>
              {t("comments:editComment")}
            </ButtonBase>
          )}
          {controller.mayRemove(note) && (
            <ButtonBase
              testId=":delete-private-note"
              className={styles.action}
              onClick={() => controller.remove(note)}
            >
              {t("comments:deleteComment")}
            </ButtonBase>
          )}
        </span>
      </div>
    </li>
  );
});

/** Large enough to know the post again. */
function shrink({ width, height }: Size = { width: 200, height: 150 }): Size {
  // Divides both sides alike until neither is above 200, which keeps the proportions: 600 by 400
  // becomes 400 by 267, then 267 by 178, then 178 by 119. Smaller pictures keep their size, and a
  // missing size counts as 200 by 150.
  return width > 200 || height > 200
    ? shrink({ width: width / 1.5, height: height / 1.5 })
    : { width, height };
}
