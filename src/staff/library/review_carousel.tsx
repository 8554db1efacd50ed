/*
 * Walks through a list of submissions, one review at a time, by buttons or arrow keys. List and
 * place live in one state value, so they change together. After a decision the caller answers the
 * list to go on with, and the dialog closes when that is empty or when somebody steps past the
 * end.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { CircleButton } from "../../console/elements/circle_button";
import { ModalHeader } from "../../console/elements/modal_header";
import type { Submission } from "../../core/records/library_approval";
import { dialogStack, type OpenDialog } from "../../design/dialogs/open_dialog";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import styles from "./library.module.css";
import { SubmissionReview } from "./submission_review";

interface ReviewCarouselProps {
  dialog: OpenDialog;
  submissions: readonly Submission[];
  /** With which it begins. */
  index: number;
  /** Answers what is to be shown from now on. */
  afterDecision: (decided: Submission, shown: readonly Submission[]) => Promise<readonly Submission[]>;
}

export default function ReviewCarousel({ dialog, submissions, index, afterDecision }: ReviewCarouselProps) {
  // An index with no submission behind it starts at the first one.
  const [{ shown, place }, show] = useState({ shown: submissions, place: submissions[index] ? index : 0 });
  const submission = shown[place];
  const previous = () => show({ shown, place: Math.max(place - 1, 0) });
  const next = () => {
    // Going on from the last one closes the dialog, while going back stops at the first.
    if (place + 1 < shown.length) show({ shown, place: place + 1 });
    else dialog.dismiss();
  };
  // An effect event sees the list and place of the latest render, though the listener below is
  // added once.
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    // Whatever stands above has the keys.
    if (dialogStack.open.at(-1) !== dialog || event.defaultPrevented) return;
    // There the arrows already have a use, such as moving the caret in a text field.
    if ((event.target as Element).closest("input, textarea, .kv-media-scrubber")) return;
    if (event.key === "ArrowLeft") previous();
    if (event.key === "ArrowRight") next();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKey(event);
    document.addEventListener("keydown", listen);
    return () => document.removeEventListener("keydown", listen);
  }, []);

  /** The next one moves up to the same place. */
  const goOn = async (decided: Submission) => {
    const rest = await afterDecision(decided, shown);
    // Deciding the second of three leaves two, and place 1 now holds the former third. Deciding
    // the third leaves nothing at place 2, so it starts again at 0 with those passed over.
    if (rest.length) show({ shown: rest, place: rest[place] ? place : 0 });
    else dialog.dismiss();
  };
  return (
    <>
      <ModalHeader title="Review Activity" />
      <div className={styles.places}>
        <CircleButton
          size="small"
          color="action"
          aria-label="Previous response."
          className={place ? undefined : styles.hidden}
          onClick={previous}
        >
          <Left size={20} />
        </CircleButton>
        <span aria-live="polite">
          Index {place + 1} of {shown.length}
        </span>
        <CircleButton size="small" color="action" aria-label="Next response." onClick={next}>
          <Right size={20} />
        </CircleButton>
      </div>
      {submission && (
        <SubmissionReview
          key={`${submission.prompt_id} ${submission.version}`}
          submission={submission}
          onDecided={goOn}
        />
      )}
    </>
  );
}
