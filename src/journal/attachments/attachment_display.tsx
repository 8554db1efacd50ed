/*
 * Draws an attached post as a card: a preview that can be pressed, with a caption and a sound
 * button beside it where the post has them. The name of its kind is worked out once and used for
 * the heading and both button labels, so that what is seen and what is read aloud agree. A note
 * shows its text on paper as the preview, while other posts show their picture with a play sign or
 * a small mark. The heading and its remove button depend on a remove function being passed.
 */
import type { ReactNode } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { PlayAudioButton } from "../../console/elements/play_audio_button";
import { ItemType } from "../../core/records/enums";
import type { ItemRecord } from "../../core/records/item";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { Play } from "../../design/icons/play";
import { LinedPaper } from "../../design/text/lined_paper";
import styles from "./attachment_display.module.css";

/** Of the preview, in pixels. */
const SIDE = 150;

export interface AttachmentDisplayProps {
  attachmentItem: ItemRecord;
  /** What it is for, such as "Template". */
  title?: string;
  /** In place of its own. */
  caption?: string;
  /**
   * Runs when the preview is pressed, whatever kind of post it shows.
   */
  onClickFn?: () => void;
  /** Where it can be taken away again. */
  removeItemFn?: () => void;
  /** Stands above it. */
  children?: ReactNode;
}

/** A post that is attached to something else, as a small card. */
export function AttachmentDisplay(props: AttachmentDisplayProps) {
  const { attachmentItem: item, title, children, removeItemFn } = props;
  const { text, audio_file_url, audio_file_duration } = item;
  const kind = nameOf(item, title);
  // A text post that has a video file is previewed as a film instead.
  const isNote = !item.video_file_url && item.primary_item_type === ItemType.TEXT;
  // A note's text already fills the preview, so it isn't repeated beside it. A caption that is
  // passed in wins even when it is empty, and an empty one draws no paragraph.
  const caption = props.caption ?? (isNote ? undefined : text);
  return (
    <div className={removeItemFn && styles.framed}>
      {children}
      {removeItemFn && (
        <div className={styles.header}>
          {kind} Attached
          <ExitButton
            size="small"
            disableCloseModalGesture
            aria-label={`Remove ${kind}`}
            className={styles.remove}
            onClick={removeItemFn}
          />
        </div>
      )}
      <div className={styles.content}>
        <ButtonBase aria-label={`View ${kind}`} className={styles.preview} onClick={props.onClickFn}>
          {isNote ? <LinedPaper text={text} disableLinks className={styles.note} /> : <Preview item={item} />}
        </ButtonBase>
        <div className={styles.aside}>
          {caption && (
            <p dir="auto" className={styles.caption}>
              {caption}
            </p>
          )}
          {audio_file_url && (
            <PlayAudioButton
              buttonText="Play"
              audioUrl={audio_file_url}
              instructionsTime={audio_file_duration}
            />
          )}
        </div>
      </div>
    </div>
  );
}

/**
 * Albums, notes and PDFs keep their own names whatever the title says: an album of seven is "7
 * Photos" even with the title "Template". Other types take the title, or "Item" without one.
 */
function nameOf({ primary_item_type: type, album_image_count }: ItemRecord, title = "Item"): string {
  if (type === ItemType.ALBUM) return `${album_image_count} Photos`;
  if (type === ItemType.TEXT) return "Note";
  return type === ItemType.PDF ? "PDF" : title;
}

/**
 * Asks for the picture at 2 * 150 = 300 pixels a side, twice the preview's size. The picture's alt
 * text is empty because the button around it has a label.
 */
function Preview({ item }: { item: ItemRecord }) {
  const { primary_item_type: type, main_image_resize_key: picture, num_pages, album_image_count } = item;
  // Types without an entry get no mark, and a video file hides the mark in favour of the play
  // sign.
  const marks: Partial<Record<string, string>> = {
    [ItemType.PDF]: "PDF",
    [ItemType.LINK]: "Link",
    [ItemType.ALBUM]: `1 / ${album_image_count}`,
  };
  // A single page needs no count; with three pages the mark reads "1 / 3" and is read aloud as
  // "Page 1 of 3".
  const isBook = type === ItemType.COLLECTION && num_pages > 1;
  return (
    <>
      {picture && (
        <img src={getAdjustedImageUrl(picture, 2 * SIDE, 2 * SIDE, true)} alt="" className={styles.picture} />
      )}
      {item.video_file_url && <Play size={40} className={styles.play} />}
      {isBook && (
        // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- "1 / 3" alone says little to the ear
        <span role="img" aria-label={`Page 1 of ${num_pages}`} className={styles.mark}>
          1 / {num_pages}
        </span>
      )}
      {!item.video_file_url && marks[type] && <span className={styles.mark}>{marks[type]}</span>}
    </>
  );
}
