/*
 * Shows a preview of unfinished work and asks whether to go on with it. The type of the record
 * picks the title and the preview: text with a voice, photos, or slides with a note on what was
 * lost. The component neither restores nor deletes anything itself: it closes the dialog with
 * "edit" or "delete", or dismisses it, and whoever opened it acts on that.
 */
import { Suspense, useState } from "react";
import { KivoraFabricCanvasPreview } from "../../canvas";
import { AudioPlayer } from "../../console/elements/audio_player";
import { accountStore } from "../../core/account/account_store";
import { useUnmount } from "../../core/utils/use_unmount";
import { ErrorBoundary } from "../../design/core/error_boundary";
import { IconButton } from "../../design/core/icon_button";
import { askToDiscard } from "../../design/dialogs/ask_to_discard";
import { AlertBox } from "../../design/dialogs/alert_box";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Delete } from "../../design/icons/delete";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { Linkify } from "../../design/text/linkify";
import {
  isNameless,
  type UnfinishedPost,
  type CanvasDraft,
  type NoteDraft,
  type UnsavedObject,
} from "./unfinished_post";
import styles from "./draft_alert.module.css";

/**
 * The dialog can close with two answers only. "Not Mine" dismisses it without either, so it asks
 * for neither editing nor deletion.
 */
interface DraftAlertProps {
  dialog: OpenDialog<"edit" | "delete">;
  record: UnfinishedPost;
  /** Whoever throws it away may be another child. */
  isForEachChild?: boolean;
}

/**
 * The Record type demands a title for each type of post, so a new type does not compile until it
 * has one here.
 */
const TITLES: Record<UnfinishedPost["type"], string> = {
  text: "You have an unsaved note!",
  photos: "You have unsaved photos!",
  canvas: "You have an unsaved drawing!",
};

/**
 * Replaces the usual question before deletion when the work may belong to somebody else.
 */
const IS_YOURS = {
  title: "Is this yours?",
  message: "Somebody else in your class may want to finish it.",
};

/** Shows the work that somebody left unfinished, and asks whether to go on with it. */
export default function DraftAlert({ dialog, record, isForEachChild }: DraftAlertProps) {
  // Where nobody is signed in, each child of the class can pick any name.
  const mayBeOthers = isNameless(record) || !accountStore.personId;
  // Deletion takes a second confirmation. With any other answer this dialog stays open, and the
  // person can still choose to edit.
  const remove = async () => {
    if ((await askToDiscard(mayBeOthers ? IS_YOURS : undefined)) === "delete") dialog.close("delete");
  };
  return (
    <AlertBox
      title={TITLES[record.type]}
      buttons={[
        ...(isForEachChild
          ? []
          : [
              {
                tone: "DANGER" as const,
                testId: ":discard-autosave-button",
                startIcon: <Delete size={20} />,
                text: "Delete",
                // This button is missing where isForEachChild is set, so there the work can only
                // be continued or left.
                onClick: () => void remove(),
              },
            ]),
        ...(mayBeOthers
          ? [{ tone: "CANCEL" as const, text: "Not Mine", onClick: () => dialog.dismiss() }]
          : []),
        {
          tone: "NEUTRAL",
          testId: ":restore-autosave-button",
          autoFocus: true,
          text: "Edit",
          onClick: () => dialog.close("edit"),
        },
      ]}
    >
      <p>Would you like to continue where you left off?</p>
      {record.type === "canvas" && (
        <>
          <Slides draft={record.data} timestamp={record.timestamp} />
          <LostObjects objects={record.data.unSavedObjects} />
        </>
      )}
      {record.type === "photos" && <Photos files={record.data.files} />}
      {record.type === "text" && <Note {...record.data} />}
    </AlertBox>
  );
}

/**
 * Text and voice are each shown only if present, as a note may have just one of them.
 */
function Note({ text, audio, unfinishedVoice }: NoteDraft) {
  // A recording that was cut off comes before the finished audio. The initializer keeps one URL
  // for all renders; a new one each time would hand the player another source.
  const [voice] = useState(() => (unfinishedVoice ? URL.createObjectURL(unfinishedVoice.file) : audio));
  return (
    <>
      {text && (
        <div dir="auto" className={styles.note}>
          <Linkify>{text}</Linkify>
        </div>
      )}
      {voice && <AudioPlayer audio={voice} />}
    </>
  );
}

function Photos({ files }: { files: readonly Blob[] }) {
  // The URLs are made once and stay the same across renders, which also lets them serve as keys.
  // Files that change later are not picked up.
  const [urls] = useState(() => files.map((file) => URL.createObjectURL(file)));
  // An object URL keeps its blob in memory until it is revoked. That has to wait for the unmount,
  // as the images use the URLs until then.
  useUnmount(() => urls.forEach((url) => URL.revokeObjectURL(url)));
  return (
    <div className={styles.photos}>
      {urls.map((url) => (
        <img key={url} src={url} alt="" />
      ))}
    </div>
  );
}

/**
 * Half an hour, 1,800,000 in milliseconds, to compare with the difference of two timestamps.
 */
const FRESH_MS = 30 * 60 * 1000;
const SLIDE = { width: 450, height: 300 };

/** Whoever comes back soon sees the page where they stopped. */
function findFirstSlide({ pageData, currentPageId }: CanvasDraft, timestamp: number): number {
  // Work left 45 minutes ago opens at the first slide, work left 10 minutes ago at the page that
  // was current.
  if (Date.now() - timestamp > FRESH_MS) return 0;
  // If the current page is not among the pages, findIndex gives -1, which the maximum turns into
  // the first slide.
  return Math.max(
    0,
    pageData.findIndex(({ id }) => id === currentPageId),
  );
}

/**
 * Pages through the drawing in place. Only the index is state here, and the draft itself is not
 * changed.
 */
function Slides({ draft, timestamp }: { draft: CanvasDraft; timestamp: number }) {
  const [index, setIndex] = useState(() => findFirstSlide(draft, timestamp));
  const { pageData, questions, questionResponses } = draft;
  const count = pageData.length;
  // Undefined when the draft has no pages. The frame then stays empty, and the pager is hidden as
  // well.
  const page = pageData[index];
  // Wraps round at both ends. Adding count keeps the sum from going below zero: with 3 pages, back
  // from index 0 gives (0 - 1 + 3) % 3 = 2, and on from index 2 gives 6 % 3 = 0.
  const turn = (step: number) => setIndex((index + step + count) % count);
  return (
    <>
      <div className={styles.slide}>
        {page && (
          <ErrorBoundary name="canvasPreview">
            <Suspense>
              <KivoraFabricCanvasPreview
                key={page.id}
                fabricData={page.fabricData}
                questions={questions}
                questionResponses={questionResponses}
                dimensions={SLIDE}
              />
            </Suspense>
          </ErrorBoundary>
        )}
      </div>
      {count > 1 && (
        <div className={styles.pager}>
          <IconButton aria-label="Previous Page" onClick={() => turn(-1)}>
            <Left />
          </IconButton>
          <output aria-label={`Page ${index + 1} of ${count}`}>{`${index + 1} / ${count}`}</output>
          <IconButton aria-label="Next Page" onClick={() => turn(1)}>
            <Right />
          </IconButton>
        </div>
      )}
    </>
  );
}

/**
 * Pairs the beginning of an object's type with the word shown for it. The order here is the order
 * of the lines.
 */
const KINDS = [
  ["image", "image"],
  ["audio", "audio caption"],
  ["video", "video"],
] as const;

/**
 * Counts the objects that were not saved, by kind. Those whose type begins with none of the three
 * words are not mentioned.
 */
function LostObjects({ objects }: { objects: UnsavedObject[] }) {
  const lines = KINDS.flatMap(([type, name]) => {
    const count = objects.filter((object) => object.type.startsWith(type)).length;
    // Two images and one audio give "2 images" and "1 audio caption". An empty array makes flatMap
    // leave the kind out, so no line says 0.
    return count ? `${count} ${name}${count > 1 ? "s" : ""}` : [];
  });
  // Without a line the heading would stand alone, so nothing is drawn.
  if (!lines.length) return null;
  return (
    <div className={styles.lost}>
      <h3>Some items on this drawing could not be recovered</h3>
      {lines.map((line) => (
        <p key={line}>{line}</p>
      ))}
    </div>
  );
}
