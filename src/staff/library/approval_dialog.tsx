/*
 * Asks for keywords and a rating, either to approve a submission or to change an approved one.
 * `isEdit` settles which: it picks the texts, the form the keywords take in the box, and the
 * request. `approve` and `save` each start a request under a spinner, and `finish` waits for it
 * and closes the dialog on success.
 */
import { useState } from "react";
import { toLines, toStored } from "../../activities";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { RatingContainer } from "../../console/elements/rating_container";
import { post } from "../../core/api/request";
import type { Submission } from "../../core/records/library_approval";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { changedFields } from "../../core/utils/changes";
import { withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./library.module.css";
import { RATING_COLORS } from "./stars";
import { isApproved } from "./submission_review";

const ROOT = "/api/admin/prompt_library/approval";

interface ApprovalDialogProps {
  /**
   * Closes with true, and only after the service has accepted.
   */
  dialog: OpenDialog<true>;
  submission: Submission;
}

export default function ApprovalDialog({ dialog, submission }: ApprovalDialogProps) {
  const { prompt_id, version, name, search_keywords = "" } = submission;
  // Follows from the submission itself, so the caller doesn't have to say which of the two it
  // wants.
  const isEdit = isApproved(submission);
  // A missing rating and one of 0 both start at 3. Later on, a `newRating` of 0 falls back to the
  // previous one.
  const [rating, setRating] = useState(submission.submission_review_rating || 3);
  // Saving takes each line for one keyword, so that those that hold a space need a line of their own.
  const [typed, setTyped] = useState(isEdit ? toLines(search_keywords) : search_keywords);

  // Here line breaks turn into spaces, so "red" and "blue" on two lines are sent as "red blue".
  // The version goes along as well, which `save` doesn't send.
  const approve = () =>
    withSpinner(
      "Approving…",
      post(`${ROOT}/approve_prompt`, {
        prompt_id,
        rating,
        prompt_version: version,
        search_keywords: typed.replaceAll(/\r?\n/g, " "),
      }),
    );
  // The old keywords take the same way through `toLines` and `toStored` as the typed ones, so that
  // a mere difference in notation doesn't pass for a change. The old rating is the submission's
  // own, not the 3 that the form may have started with.
  const save = () =>
    withSpinner(
      "Saving…",
      post(`${ROOT}/edit_options_for_approved_prompt`, {
        prompt_id,
        ...changedFields(
          {
            rating: submission.submission_review_rating,
            search_keywords: toStored(toLines(search_keywords)),
          },
          { rating, search_keywords: toStored(typed) },
        ),
      }),
    );
  // Receives a request that is already under way.
  const finish = async (request: Promise<unknown>) => {
    // After a refusal the dialog stays open with the keywords and the rating as they were, for
    // another attempt.
    if (await orTell(request)) dialog.close(true);
  };
  return (
    <>
      <ModalHeader
        title={
          <span dir="auto">
            {isEdit ? "Edit Options" : "Approve"}: "{name}"
          </span>
        }
      />
      <DialogContent className={styles.decision}>
        <TextField
          multiline
          fullWidth
          autoFocus
          rows={5}
          maxRows={12}
          label="Add Search Keywords"
          placeholder="Enter separate keyword(s) by line or space"
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
        />
        <div>
          <h3>Rate this activity</h3>
          <RatingContainer
            rating={rating}
            ratingScale={5}
            ratingColors={RATING_COLORS}
            updateRatingFn={({ newRating, previousRating }) => setRating(newRating || previousRating)}
          />
        </div>
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          color="secondary"
          onClick={() => void finish(isEdit ? save() : approve())}
        >
          {isEdit ? "Save" : "Approve"}
        </Button>
      </DialogActions>
    </>
  );
}
