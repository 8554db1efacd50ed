/*
 * Shows one post in a dialog, with a footer for approving, sending back or deleting it where a
 * decision is asked for. An ItemModalController loads the post and holds its title and actions;
 * the component observes it and puts the post in place of the placeholder once it has come. From
 * then on useArrival can scroll to what a link was meant for. The footer follows the post's own
 * busy state while a decision is under way.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useRef, useState, type KeyboardEvent } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { browserHistory } from "../../core/routing/history";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { useDocumentTitle } from "../../core/routing/document_title";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { WelcomeBack } from "../../console/learning_platform/welcome_back";
import { ApprovalButtons } from "../card/approval_buttons";
import { FeedItem } from "../card/feed_item";
import { MissingPost } from "../post/missing_post";
import { isLikedBy, setLiked } from "../records/likes";
import type { Post } from "../records/posts";
import styles from "./item_modal.module.css";
import { ItemModalController } from "./item_modal_controller";
import type { ItemModalOptions } from "./item_modal_options";

interface ItemModalProps {
  itemId: string;
  options: ItemModalOptions;
  /**
   * The controller closes it with the post as its result, or with null if none has come.
   */
  dialog: OpenDialog<unknown>;
}

export default observer(function ItemModal({ itemId, options, dialog }: ItemModalProps) {
  // The initializer keeps one controller for the life of the component. Later changes of itemId,
  // options or dialog don't reach it, so another post needs a new mount.
  const [controller] = useState(() => new ItemModalController(itemId, options, dialog));
  // What start answers becomes the effect's cleanup: on unmount it aborts the loading and ends the
  // watches on the address and on the post.
  useEffect(() => controller.start(), [controller]);
  const { item, hasFailed, modalTitle, closeModal } = controller;
  useDocumentTitle(modalTitle);
  const body = useRef<HTMLDivElement>(null);
  useArrival(item, options, body);
  const isInLaunch = isLtiSession();
  const [isElsewhere, setElsewhere] = useState(false);
  // Must stay below the hooks above, which have to run in the same order in every render. Once the
  // editor has been opened elsewhere, this takes the place of the post and its buttons, until
  // showAnew leads to the post's own page.
  if (isElsewhere) return <WelcomeBack onView={controller.showAnew} />;
  // Such a page has no feed to go back to.
  const goBackOnEscape = (event: KeyboardEvent) => {
    // The key arrives here after the controls inside have heard it. One that has used Escape for
    // itself and called preventDefault keeps it, so that closing something small doesn't also
    // leave the page.
    if (!isInLaunch || event.key !== "Escape" || event.defaultPrevented) return;
    // The key counts as used even on the post's own page, where no step back follows.
    event.preventDefault();
    // Where the post is the whole page, the way back leads out of Kivora.
    if (!router.location.path.startsWith("/lti/item/")) browserHistory.goBack();
  };
  return (
    // eslint-disable-next-line jsx-a11y/no-static-element-interactions -- hears what its controls leave
    <div className={styles.modal} onKeyDown={goBackOnEscape}>
      <ModalHeader
        title={
          <span data-testid=":modal-title-1up-view" className={styles.title}>
            {modalTitle}
          </span>
        }
      >
        {!isInLaunch && (
          <ExitButton disableCloseModalGesture={controller.disableCloseModalGesture} onClick={closeModal} />
        )}
      </ModalHeader>
      <DialogContent ref={body} className={styles.body}>
        {!item && <MissingPost hasFailed={hasFailed} />}
        {item && (
          <div className={styles.post}>
            <FeedItem
              {...options}
              item={item}
              selectedCommentId={options.commentId}
              beginsComment={options.loginAction === "comment"}
              hideStudents
              notClickable
              onOpenEditor={setElsewhere}
              sendBackAsDraftItemFn={controller.sendBack}
              deleteItemFn={controller.delete}
              onSetContentZoomedFn={controller.setZoomed}
            />
          </div>
        )}
      </DialogContent>
      {options.buttonActions && (
        <footer className={styles.footer}>
          {options.buttonActions.map(({ title, color = "secondary", onClick }) => (
            <Button key={title} size="large" color={color} onClick={() => onClick(controller)}>
              {title}
            </Button>
          ))}
        </footer>
      )}
      {item && controller.canDecide && <ApprovalFooter {...{ item, controller }} />}
    </div>
  );
});

interface ApprovalFooterProps {
  item: Post;
  controller: ItemModalController;
}

const ApprovalFooter = observer(function ApprovalFooter({ item, controller }: ApprovalFooterProps) {
  // The spinner replaces the buttons while the service is asked, so that no second decision can be
  // pressed before the first has ended.
  if (item.isBusy) {
    return (
      <footer className={styles.footer}>
        <CircularProgress size={32} />
      </footer>
    );
  }
  return (
    <footer className={styles.footer}>
      <ApprovalButtons
        approve={{ testId: ":approve-item-1up", onClick: () => void controller.approve(item) }}
        sendBack={
          item.permissions.can_send_back && {
            testId: ":send-back-1up",
            // After a success the controller itself closes the dialog if the post was opened from
            // the queue of unapproved posts.
            onClick: () => void controller.sendBack(item),
          }
        }
        remove={{ testId: ":delete-item-1up", onClick: () => void controller.delete(item) }}
      />
    </footer>
  );
});

/** Above what somebody came for, to show that there is more. */
const ROOM_ABOVE = 80;

/** Whoever follows a link in an e-mail comes to a comment, or to do something. */
function useArrival(
  item: Post | null,
  { loginAction, commentId }: ItemModalOptions,
  body: { current: HTMLElement | null },
): void {
  // As an effect event it reads the latest options without being a dependency of the effect below.
  // A mere change of options therefore neither scrolls again nor sends another like.
  const arrive = useEffectEvent((post: Post) => {
    const scrollTo = (target: Element | null) => {
      const top = target && body.current && target.getBoundingClientRect().top;
      if (!top) return;
      // Both tops are measured from the window, so their difference is what scrollBy needs,
      // however far the body has been scrolled. With the target at 900 and the body at 100 it
      // moves by 900 - 100 - 80 = 720, which leaves the target 80 pixels below the body's upper
      // edge.
      const distance = top - body.current!.getBoundingClientRect().top - ROOM_ABOVE;
      body.current!.scrollBy({ top: distance, behavior: "smooth" });
    };
    // Searched for in the body alone; the dialog's own footers stand outside it.
    const footer = body.current!.querySelector(".qv-item-footer");
    if (loginAction === "like") {
      scrollTo(footer);
      const { personId } = accountStore;
      // A press would take back the heart of somebody who has followed the link before.
      if (personId && !isLikedBy(post, personId)) void setLiked(post, personId, true);
    } else if (loginAction === "comment") {
      // FeedItem has been told through beginsComment to begin the comment, so here its place is
      // merely brought into sight.
      scrollTo(footer);
    } else if (commentId) {
      // The feed behind may show the same comment.
      scrollTo(body.current!.querySelector(`#${CSS.escape(`comment-${commentId}`)}`));
    }
  });
  useEffect(() => {
    // The first run usually finds no post yet. The effect runs again when item changes, which is
    // when there is something to scroll to.
    if (!item) return undefined;
    // By then the page has its height, below which all the rest stands.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => arrive(item));
    });
    // The variable is overwritten by the second request, so this cancels whichever of the two is
    // still waiting, and nothing scrolls after the dialog has gone.
    return () => cancelAnimationFrame(frame);
  }, [item]);
}
