/*
 * Leads through the answers of a class one by one and lets a teacher approve, send back or delete
 * each. Its place is kept as a student id and a list of item ids, and the student, the post and
 * the targets of both directions are worked out from the model at each render, so a refresh can
 * reorder or remove posts without breaking it. Buttons, arrow keys and the exit first offer to
 * send an unfinished comment and move on only if that allows it. Decisions go to the journal and,
 * if they succeed, refresh the shared model.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { accountStore } from "../../core/account/account_store";
import { ActivityResponseStatus } from "../../core/records/enums";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Check } from "../../design/icons/check";
import { Delete } from "../../design/icons/delete";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { Undo } from "../../design/icons/undo";
import {
  approvePostInSight,
  deletePost,
  feedStateService,
  FeedItem,
  getPostTitle,
  isWaiting,
  loadItem,
  offerToSendComment,
  pinPost,
  sendBackPost,
  unpinPost,
  type Post,
} from "../../journal";
import { WelcomeBack } from "../../console/learning_platform/welcome_back";
import { t } from "../../strings";
import { statusOf, type ActivityResponses } from "./activity_responses";
import { coverPage } from "./cover_page";
import styles from "./responses.module.css";

interface ResponseCarouselProps {
  dialog: OpenDialog;
  /**
   * Shared with whoever opened the dialog, so a refresh from here changes the list there as well.
   */
  model: ActivityResponses;
  /** With whose answer it begins. */
  studentId: string;
  /** With which of theirs, if it isn't the first one. */
  itemId?: string;
}

/** One answer at a time, to look at and decide about. */
export default observer(function ResponseCarousel({
  dialog,
  model,
  studentId,
  itemId: firstId,
}: ResponseCarouselProps) {
  const [shownId, setShownId] = useState(studentId);
  /** Answers of this student that were looked at, the one on show last. None: their first. */
  const [seenIds, setSeenIds] = useState<readonly string[]>(firstId ? [firstId] : []);
  // Lets the key handler tell whether the dialog in front is the one that holds this carousel.
  const root = useRef<HTMLDivElement>(null);
  const [isZoomed, setZoomed] = useState(false);
  // Set when the editor was opened in another tab. The carousel then gives way to a page that
  // reloads the window.
  const [isElsewhere, setElsewhere] = useState(false);
  const students = model.students ?? [];
  // A student who is no longer in the list gives -1, and the first one is shown instead. With an
  // empty list student is undefined, which the lines below allow for.
  const index = Math.max(
    0,
    students.findIndex(({ id }) => id === shownId),
  );
  const student = students[index];
  // Turns the ids back into the present posts and drops those that have gone, for instance after a
  // deletion.
  const stillThere = seenIds.flatMap((id) => student?.posts.find(({ item_id }) => item_id === id) ?? []);
  const seen = stillThere.length ? stillThere : (student?.posts.slice(0, 1) ?? []);
  const answer = seen.at(-1);
  // An answer that this viewer may not see is treated like none: no content, no decisions and no
  // question about a comment.
  const post = answer && student?.shows(answer) ? answer : undefined;
  const itemId = post?.item_id;
  // Keeps ids and not posts, so that the place holds when a refresh brings other objects.
  const hold = (answers: readonly Post[]) => setSeenIds(answers.map(({ item_id }) => item_id));
  // A place past the end leads to the first student. The empty list makes the new student begin
  // with their first answer.
  const show = (place: number) => {
    setShownId(students[place]?.id ?? students[0]?.id ?? "");
    hold([]);
  };
  /** Who has answered twice may wait twice. */
  const other = student?.posts.find((one) => isWaiting(one) && !seen.includes(one));
  // The student's other waiting answers come before the next student. If p1 is on show and p2
  // waits too, the list becomes p1, p2 and p2 is shown; the step after that goes to index + 1.
  const goOn = () => (other ? hold([...seen, other]) : show(index + 1));
  // Undoes goOn: from p1, p2 back to p1, and from a single answer to the student before. That
  // student opens at their first answer, not at the one last looked at.
  const goBack = () => (seen.length > 1 ? hold(seen.slice(0, -1)) : show(Math.max(index - 1, 0)));
  /** A child whose work comes back would never hear why. */
  const afterComment = (go: () => void) => async () => {
    // With no post there is nothing to ask. Otherwise a falsy result of the offer keeps the answer
    // on show.
    if (!post || (await offerToSendComment(post))) go();
  };
  const close = afterComment(() => dialog.dismiss());
  // After the last answer of the last student, going on closes the dialog instead of starting
  // again.
  const next = !other && index === students.length - 1 ? close : afterComment(goOn);
  const previous = afterComment(goBack);

  // The function that coverPage returns is the cleanup; without it the chat button would stay
  // hidden after closing.
  useEffect(() => coverPage(dialog), [dialog]);
  useEffect(() => {
    // The list knows no comments, and only the first page.
    if (itemId) void orTell(loadItem(itemId));
  }, [itemId]);
  // Sees the latest previous and next at each key press, though the listener below is attached
  // just once.
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    const target = event.target as Element;
    // A question or a menu may stand over the answer.
    const front = target.closest("dialog");
    // A key pressed in a dialog that doesn't contain this carousel belongs to that dialog. With
    // the focus outside any dialog, the keys still work.
    if (front && !front.contains(root.current)) return;
    // In text fields and on the scrubber the arrows have their own use, and a prevented event has
    // already been dealt with.
    if (event.defaultPrevented || target.closest("input, textarea, [contenteditable], .kv-media-scrubber"))
      return;
    if (["ArrowLeft", "ArrowUp"].includes(event.key)) void previous();
    if (["ArrowRight", "ArrowDown"].includes(event.key)) void next();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKey(event);
    document.addEventListener("keydown", listen);
    return () => document.removeEventListener("keydown", listen);
  }, []);

  // Wraps a decision of the journal so that buttons and FeedItem share the same steps. The answers
  // on show are pinned before the wait, because an empty seenIds would follow whichever post is
  // first after the refresh.
  const decide = (decision: (item: Post) => Promise<boolean>) => async (item: Post) => {
    // Then another answer may come first, and the comment that says why is still being written below this one.
    hold(seen);
    // False means that nothing was decided, so the list stays as it is.
    if (await decision(item)) void model.refresh();
  };
  const approve = decide(approvePostInSight);
  const sendBack = decide(sendBackPost);
  // Differs from decide in that it moves on. It skips the offer to send a comment, since the post
  // is gone.
  const remove = async (item: Post) => {
    if (!(await deletePost(item))) return;
    void model.refresh();
    // Still uses the students and posts of the render in which the button was pressed, so index +
    // 1 is the student after this one. If another answer waits, the deleted id stays in the list
    // and is dropped when the ids are looked up.
    goOn();
  };
  if (isElsewhere) return <WelcomeBack onView={() => window.location.reload()} />;
  // Undefined for students, which hides both the decisions and the approved mark from them.
  const status = accountStore.isInstructor() ? statusOf(post) : undefined;
  return (
    <div ref={root} className={styles.dialog}>
      <ModalHeader title={<span className={styles.title}>{post ? getPostTitle(post) : "No Response"}</span>}>
        <ExitButton disableCloseModalGesture={isZoomed} onClick={() => void close()} />
      </ModalHeader>
      <DialogContent
        // Each post begins at its top.
        key={itemId}
        className={styles.body}
      >
        {post ? (
          <div className={styles.post}>
            <FeedItem
              item={post}
              hideStudents
              notClickable
              isAmongAnswers
              onSetContentZoomedFn={setZoomed}
              approveItemFn={approve}
              sendBackAsDraftItemFn={sendBack}
              deleteItemFn={remove}
              pinItemFn={pinPost}
              unpinItemFn={unpinPost}
              // The way back from the editor leads here again.
              onOpenEditor={(isInOtherTab) => {
                setElsewhere(isInOtherTab);
                // Set for both ways of opening the editor, in this tab or another.
                feedStateService.viewingActivityModalId = model.activity.prompt_id;
              }}
            />
          </div>
        ) : (
          <p className={styles.nothing}>
            <bdi>{student?.name}</bdi> has not responded to this activity yet.
          </p>
        )}
      </DialogContent>
      <footer className={styles.footer}>
        <Button
          variant="text"
          aria-label="Previous response: Previous Post"
          startIcon={<Left size={20} />}
          className={index === 0 && seen.length < 2 ? styles.hidden : undefined}
          onClick={() => void previous()}
        >
          Previous Post
        </Button>
        {post && status === ActivityResponseStatus.AWAITING_APPROVAL && (
          <div className={styles.decisions}>
            {post.isBusy ? (
              <CircularProgress size={32} />
            ) : (
              <>
                <Button
                  variant="contained"
                  color="secondary"
                  startIcon={<Check size={20} />}
                  onClick={() => void approve(post)}
                >
                  Approve
                </Button>
                {post.permissions.can_send_back && (
                  <Button
                    variant="outlined"
                    startIcon={<Undo size={20} />}
                    onClick={() => void sendBack(post)}
                  >
                    Send Back
                  </Button>
                )}
                <Button
                  variant="outlined"
                  color="error"
                  startIcon={<Delete size={20} />}
                  onClick={() => void remove(post)}
                >
                  Delete
                </Button>
              </>
            )}
          </div>
        )}
        {status === ActivityResponseStatus.APPROVED && (
          <strong className={styles.decisions}>
            <Check size={20} color="var(--success)" />
            {t("promptView:responseStatus.approved")}
          </strong>
        )}
        <Button
          variant="text"
          aria-label="Next response: Next Post"
          endIcon={<Right size={20} />}
          onClick={() => void next()}
        >
          Next Post
        </Button>
      </footer>
    </div>
  );
});
