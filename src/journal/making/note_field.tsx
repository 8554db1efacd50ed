import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import { MAX_TEXT_LENGTH } from "../../core/records/creation_limits";
import { GrowingField } from "../../design/core/growing_field";
import { joinClasses } from "../../design/core/join_classes";
import { tellWhenFull } from "../records/text_limit";
import styles from "./note_field.module.css";
import type { PostInMaking } from "./post_in_making";

interface NoteFieldProps {
  post: PostInMaking;
  /** For the words below a picture instead of a page of them. */
  isCaption?: boolean;
}

/** Where a note or a caption is written. */
export const NoteField = observer(function NoteField({ post, isCaption }: NoteFieldProps) {
  const { itemData, usesKidNoteFont } = post;
  const field = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    const { value } = field.current!;
    // People go on behind their last word. The focus brings that into view, so it comes after.
    field.current!.setSelectionRange(value.length, value.length);
    field.current!.focus();
  }, []);
  const write = (text: string) => {
    tellWhenFull(text, itemData.text, MAX_TEXT_LENGTH);
    post.change({ text });
  };
  // A note has a whole page of paper.
  const Field = isCaption ? GrowingField : "textarea";
  return (
    <Field
      ref={field}
      dir="auto"
      aria-label={post.title}
      placeholder={isCaption ? "Enter your caption" : undefined}
      maxLength={MAX_TEXT_LENGTH}
      value={itemData.text}
      onChange={({ target }) => write(target.value)}
      className={joinClasses(
        isCaption ? styles.caption : styles.note,
        !isCaption && usesKidNoteFont && styles.kid,
      )}
    />
  );
});
