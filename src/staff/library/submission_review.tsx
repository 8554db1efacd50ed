/*
 * Draws one submission for review: the activity, its example and template posts, the facts about
 * it, and the buttons to reject or approve. Either button opens a further dialog, and onDecided is
 * called when that dialog's result is truthy, so backing out changes nothing here. The component
 * keeps no state; what it draws is worked out from the submission it is given.
 */
import type { ItemRecord } from "../../core/records/item";
import type { Submission } from "../../core/records/library_approval";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { ActivityPaper } from "../../activities";
import { AttachmentDisplay, openItemPreview, posts } from "../../journal";
import { dayjs } from "../../strings";
import { openApproval, openRejection } from "./dialogs";
import styles from "./library.module.css";
import { readable } from "./reasons";
import { Stars } from "./stars";

interface SubmissionReviewProps {
  submission: Submission;
  onDecided: (submission: Submission) => void;
}

/**
 * A submission without library_audiences counts as not approved. The audience is the same one that
 * SubmissionList asks for in its approved view.
 */
export const isApproved = ({ library_audiences }: Submission) =>
  Boolean(library_audiences?.objects.includes("community_prod_v2"));

/** All that there is to know about a submission, and what can be decided. */
export function SubmissionReview({ submission, onDecided }: SubmissionReviewProps) {
  // Both openers take the same argument and offer a result to wait for, so one function serves
  // both buttons.
  const decide = async (open: typeof openApproval | typeof openRejection) => {
    if (await open({ submission }).result) onDecided(submission);
  };
  return (
    <>
      <DialogContent className={styles.review}>
        <ActivityPaper activity={submission} />
        <div className={styles.posts}>
          <Post title="Example" item={submission.example_item} name={submission.name} />
          <Post title="Template" item={submission.template_item} name={submission.name} />
        </div>
        <Facts submission={submission} />
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" color="error" onClick={() => void decide(openRejection)}>
          Reject…
        </Button>
        <Button variant="contained" color="secondary" onClick={() => void decide(openApproval)}>
          {isApproved(submission) ? "More Options…" : "Approve…"}
        </Button>
      </DialogActions>
    </>
  );
}

/**
 * A null or missing item leaves the heading in place, with words such as "No Example Item" below
 * it.
 */
function Post({ title, item, name }: { title: string; item?: ItemRecord | null; name?: string }) {
  return (
    <section>
      <h2>{title}:</h2>
      {item ? (
        <AttachmentDisplay
          attachmentItem={item}
          title={title}
          onClickFn={() => openItemPreview({ item: posts.take(item), options: { name } })}
        />
      ) : (
        `No ${title} Item`
      )}
    </section>
  );
}

/**
 * Takes seconds since 1970, not milliseconds. Undefined comes back as it is, without being made
 * into a date.
 */
const ago = (seconds?: number) => seconds && dayjs.unix(seconds).fromNow();

function Facts({ submission }: { submission: Submission }) {
  const { author, submission_review_rating: rating, submission_reviewer: reviewer } = submission;
  // These labels are drawn even when their value is missing, so the list keeps its shape from one
  // submission to the next.
  const facts = {
    "Author Name": author?.display_name,
    "Author Email": author?.email,
    "Grade Levels": submission.grade_levels?.join(", "),
    Subjects: submission.display_keywords?.objects.join(", "),
    "# Saves": submission.duplicate_prompts_approximate_count,
    "Prompt ID": submission.prompt_id,
    "Submission Date": ago(submission.submission_date),
  };
  // Entries without a value get no line, unlike the facts above. A submission with no rejection
  // codes joins to an empty string and so drops out, but submission_rejection_codes itself has to
  // be there.
  const earlier = {
    "Previous Review Date": ago(submission.submission_review_date),
    "Previous Reviewer": reviewer?.email,
    "Previous Rejection Codes": submission.submission_rejection_codes.objects.map(readable).join(", "),
    "Previous Custom Rejection Reason": submission.submission_rejection_custom_reason,
  };
  // Boolean around the rating matters: with a bare rating of 0, React would print the 0 instead of
  // leaving the line out.
  return (
    <ul className={styles.facts}>
      {Object.entries(facts).map(([label, words]) => (
        <li key={label}>
          {label}: <span dir="auto">{words}</span>
        </li>
      ))}
      {Boolean(rating) && (
        <li>
          Rating: <Stars rating={rating!} />
        </li>
      )}
      {Object.entries(earlier).map(
        ([label, words]) =>
          words && (
            <li key={label} className={styles.danger}>
              {label}: <span dir="auto">{words}</span>
            </li>
          ),
      )}
      {submission.is_test_prompt && (
        <li>[This activity was submitted by a test user and will not be visible on prod.]</li>
      )}
    </ul>
  );
}
