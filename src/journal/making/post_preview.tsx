/*
 * Shows a post during its finishing steps, where the step and the kind of item decide what is on
 * screen. PostPreview picks the layout: a note whose words are being edited gives way to the
 * field, otherwise the content comes first, followed by the caption, voice and buttons that fit
 * the step. Content and Actions observe the post themselves, so they follow its changes without a
 * render of their parent. Presses go to the finishing steps passed in, and what those change in
 * the post comes back through the observed fields.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { AudioPlayer } from "../../console/elements/audio_player";
import { ItemType } from "../../core/records/enums";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { Caption } from "../../design/icons/caption";
import { Delete } from "../../design/icons/delete";
import { Drawing } from "../../design/icons/drawing";
import { VoiceFill } from "../../design/icons/voice_fill";
import { LinedPaper } from "../../design/text/lined_paper";
import { Linkify } from "../../design/text/linkify";
import { ItemVideoPlayer } from "../../media";
import { NoteField } from "./note_field";
import { KID_NOTE_FONT } from "./note_picture";
import type { FinishingSteps } from "./finishing_steps";
import type { PostInMaking } from "./post_in_making";
import styles from "./post_preview.module.css";

interface PostPreviewProps {
  post: PostInMaking;
  finishing: FinishingSteps;
}

/** A note, or an older post without pages, with the words and the voice that explain it. */
export const PostPreview = observer(function PostPreview({ post, finishing }: PostPreviewProps) {
  const { step, itemType, itemData } = post;
  const isNote = itemType === ItemType.TEXT;
  // For a note the field takes the place of the preview. For other kinds it goes below the
  // content, so that what the caption is about stays in view.
  if (isNote && step === "edit_text") return <NoteField post={post} />;
  return (
    <div className={styles.preview}>
      <Content post={post} finishing={finishing} />
      {!isNote && step === "edit_text" && <NoteField post={post} isCaption />}
      {!isNote && step === "edit_item" && itemData.text && (
        <p dir="auto" className={styles.caption}>
          <Linkify>{itemData.text}</Linkify>
        </p>
      )}
      {step === "edit_item" && itemData.audio && (
        <div className={styles.voice}>
          <AudioPlayer audio={itemData.audio} />
          <IconButton aria-label="Remove Voice Caption" onClick={() => void finishing.removeVoice()}>
            <Delete />
          </IconButton>
        </div>
      )}
      {step === "edit_item" && <Actions post={post} finishing={finishing} />}
    </div>
  );
});

const Content = observer(function Content({ post, finishing }: PostPreviewProps): ReactNode {
  const { itemType, itemData, usesKidNoteFont, step } = post;
  const { video_item, attachment, link, text } = itemData;
  if (itemType === ItemType.TEXT) {
    // The preview is drawn in other steps too, so a double click has to check: during
    // "edit_audio", say, this yields false and the text isn't opened.
    const edit = () => step === "edit_item" && finishing.editText();
    return (
      // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- the button below does the same
      <div className={styles.note} onDoubleClick={edit}>
        <LinedPaper
          text={text}
          scrollable
          style={{ fontFamily: usesKidNoteFont ? KID_NOTE_FONT : undefined }}
        />
      </div>
    );
  }
  if (itemType === ItemType.VIDEO) {
    return (
      <div className={styles.film}>
        <ItemVideoPlayer item={video_item ?? {}} shouldPreload />
      </div>
    );
  }
  // Used for a PDF's caption. A missing count is taken as one and reads "1 page", while a count of
  // 0 is kept and reads "0 pages".
  const pages = attachment?.num_pages ?? 1;
  return (
    <figure className={styles.figure}>
      {itemData.backgroundImageData && (
        <img src={itemData.backgroundImageData} alt="" className={styles.picture} />
      )}
      <figcaption>
        {itemType === ItemType.PDF
          ? `${attachment?.name}: ${pages} ${pages === 1 ? "page" : "pages"}`
          : link?.description}
      </figcaption>
    </figure>
  );
});

const Actions = observer(function Actions({ post, finishing }: PostPreviewProps) {
  const { itemType, itemData } = post;
  const isNote = itemType === ItemType.TEXT;
  // A video gets no recording button, and a PDF has it until there is a voice: removing that voice
  // in the preview brings the button back. Other kinds keep it even with a voice.
  const canRecord = itemType !== ItemType.VIDEO && (itemType !== ItemType.PDF || !itemData.audio);
  return (
    <footer className={styles.actions}>
      {canRecord && (
        <Button variant="outlined" startIcon={<VoiceFill />} onClick={() => void finishing.recordVoice()}>
          Record
        </Button>
      )}
      <Button
        variant="outlined"
        startIcon={isNote ? <Drawing /> : <Caption />}
        aria-label={isNote ? "Edit note" : undefined}
        onClick={finishing.editText}
      >
        {isNote ? "Edit Note" : "Caption"}
      </Button>
    </footer>
  );
});
