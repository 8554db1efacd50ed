/*
 * Puts a whole post together: banners, tagged people and decisions above, the work itself in the
 * middle, then details, comments and footer. FeedItem makes one FeedCard and hands it to most of
 * the parts, which read their state from it and call its methods, so a change made in one part
 * shows in the others. What the feed does with the post comes in as functions among the props; a
 * decision calls them with the item and leaves the outcome to the feed.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import { isLtiSession } from "../../core/account/lti_launch";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { Draft } from "../../design/icons/draft";
import { Drawing } from "../../design/icons/drawing";
import { Pin } from "../../design/icons/pin";
import { TimeClock } from "../../design/icons/time_clock";
import { ActivityLine, PostPaper } from "../post/post_paper";
import { isPublished } from "../records/is_published";
import { type Post, isWaiting } from "../records/posts";
import { canTranslate, getTranslateMessage, translateItem } from "../records/translation";
import { ApprovalButtons } from "./approval_buttons";
import { CommentList } from "./comment_list";
import { FeedCard } from "./feed_card";
import type { FeedCardPlace } from "./feed_card_place";
import styles from "./feed_item.module.css";
import { FeedItemContent } from "./feed_item_content";
import { FeedItemFooter } from "./feed_item_footer";
import { InfoLines } from "./info_lines";
import { may } from "./post_options";
import { TaggedPeople } from "./tagged_people";

/**
 * Whatever isn't picked out by name in FeedItem is gathered into place, so a new prop that is no
 * part of the place has to be named there, or it ends up in the card and in the modal.
 */
interface FeedItemProps extends FeedCardPlace {
  item: Post;
  hideStudents?: boolean;
  /** A comment that somebody came for. */
  selectedCommentId?: string;
  /**
   * This and the next two go to FeedItemContent as they are.
   */
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomedFn?: (isZoomed: boolean) => void;
}

/** A post wherever posts are listed, and by itself in the item modal. */
export const FeedItem = observer(function FeedItem({
  item,
  hideStudents,
  selectedCommentId,
  startPageIndex,
  activePayloadIndex,
  onSetContentZoomedFn,
  ...place
}: FeedItemProps) {
  // The function runs on the first render only, so the card keeps the item and place of that
  // moment. For another post the component has to be mounted anew, for instance by a key; with new
  // props alone the card would still act on the old post.
  const [card] = useState(() => new FeedCard(item, place));
  // Void keeps the promise from being returned, as React takes what an effect returns for its
  // cleanup. The card never changes, so this runs when the post is mounted, which is also when one
  // comes back from the editor.
  useEffect(() => void card.resume(), [card]);
  const { in_response_to_prompt: activity } = item;
  // As a constant it stays narrowed inside the onDelete handler below. Deleting is offered only if
  // the feed brings this function and the viewer has the right to it.
  const { deleteItemFn } = place;
  return (
    <PostPaper
      item={item}
      above={
        <>
          <StatusBanner card={card} />
          {item.is_pinned && (
            <p data-testid=":item-is-pinned" className={styles.pinned}>
              <Pin size={20} />
              {card.isParent ? "Pinned by Teacher" : "Pinned"}
            </p>
          )}
          {!hideStudents && card.taggedPeople.length > 0 && <TaggedPeople card={card} />}
          {card.showsApprovalButtons && <Decisions card={card} />}
          {activity && (
            <ActivityLine
              name={activity.name}
              disabled={isLtiSession() || place.isAmongAnswers || card.openingActivity.isBusy}
              onClick={() => void card.openActivity()}
            />
          )}
        </>
      }
      drawWork={(date) => (
        <FeedItemContent
          item={item}
          place={place}
          onOpen={place.notClickable ? undefined : card.openItemModal}
          startPageIndex={startPageIndex}
          activePayloadIndex={activePayloadIndex}
          onSetContentZoomed={onSetContentZoomedFn}
          aside={date}
        />
      )}
      cover={(card.isCovered || card.isReloading) && <Cover card={card} />}
      translation={<TranslateLink card={card} />}
      onDelete={deleteItemFn && may(card, "can_delete") ? () => void deleteItemFn(item) : undefined}
    >
      <InfoLines card={card} />
      <CommentList card={card} selectedCommentId={selectedCommentId} />
      <FeedItemFooter card={card} />
    </PostPaper>
  );
});

const TranslateLink = observer(function TranslateLink({ card: { item, place } }: { card: FeedCard }) {
  if (!canTranslate(item)) return null;
  return (
    <ButtonBase className={styles.translate} onClick={() => void translateItem(item, place.conversationInfo)}>
      {getTranslateMessage(item)}
    </ButtonBase>
  );
});

/**
 * At most one banner is shown, and the order decides which: a draft first, then a student's own
 * waiting, then the blog. A student whose post waits is thus told about the teacher's approval,
 * even if the post is published too.
 */
const StatusBanner = observer(function StatusBanner({ card }: { card: FeedCard }) {
  const { item, isStudent } = card;
  if (card.isDraft) {
    // A student gets the first wording whatever the class's sign-in mode; only for others does the
    // shared class code matter.
    const reader = isStudent
      ? "(visible to you and your teacher)"
      : card.isClassCodeShared
        ? "(visible to teachers)"
        : "(visible to you and the tagged student)";
    // Teachers have to reveal a covered draft before they can edit it, while the cover doesn't
    // hold students back. The permission is needed in both cases.
    const canEdit = (isStudent || !card.isCovered) && may(card, "can_edit_item");
    return (
      <Banner className={styles.draft} testId=":orange-draft-banner" icon={<Draft size={20} />}>
        <ButtonBase className={styles.bannerText} disabled={!canEdit} onClick={card.openEditItemPage}>
          Draft {reader}
        </ButtonBase>
        {canEdit && (
          <ButtonBase
            className={styles.bannerButton}
            testId="draft-edit-button"
            onClick={card.openEditItemPage}
          >
            <Drawing size={16} />
            Edit
          </ButtonBase>
        )}
      </Banner>
    );
  }
  if (isStudent && isWaiting(item)) {
    return (
      <Banner className={styles.waiting} icon={<TimeClock size={20} />}>
        Waiting for Teacher Approval
      </Banner>
    );
  }
  // Either reason to wait will do, but the post must be published as well; otherwise there is no
  // banner at all.
  return (isWaiting(item) || card.asksForDecision) && isPublished(item) ? (
    <Banner className={styles.blog} testId=":teacher-approval-banner">
      Publish to Blog - Pending Approval
    </Banner>
  ) : null;
});

interface BannerProps {
  /**
   * Required, but may be undefined, as a class looked up in a CSS module can be.
   */
  className: string | undefined;
  icon?: ReactNode;
  testId?: string;
  children: ReactNode;
}

function Banner({ className, icon, testId, children }: BannerProps) {
  return (
    <div data-testid={testId} className={joinClasses(styles.banner, className)}>
      {icon}
      {children}
    </div>
  );
}

const Decisions = observer(function Decisions({ card: { item, place } }: { card: FeedCard }) {
  // The buttons go away while a decision is on its way, so it can't be given twice from here.
  if (item.isBusy) {
    return (
      // eslint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- keeps the focus for a button that comes back
      <output className={styles.deciding} tabIndex={0}>
        <CircularProgress size={32} />
      </output>
    );
  }
  // Makes a click handler out of a feed's function. Where the place brings none, the click does
  // nothing; a returned promise isn't waited for, and progress shows through item.isBusy instead.
  const decide = (decision?: (item: Post) => unknown) => () => void decision?.(item);
  return (
    <div className={styles.decisions}>
      <ApprovalButtons
        item={item}
        approve={{
          testId: ":approve-item",
          instrument: "ApprovalQueueApprove",
          onClick: decide(place.approveItemFn),
        }}
        sendBack={
          item.permissions.can_send_back && {
            testId: ":send-back-item",
            instrument: "ApprovalQueueSendBack",
            onClick: decide(place.sendBackAsDraftItemFn),
          }
        }
        remove={{
          testId: ":delete-item",
          instrument: "ApprovalQueueDelete",
          onClick: decide(place.deleteItemFn),
        }}
      />
    </div>
  );
});

/** Hides a draft from teachers who only pass by, and a post that is on its way again. */
const Cover = observer(function Cover({ card }: { card: FeedCard }) {
  // Reloading is asked first: a covered draft on its way shows the spinner and can't be revealed
  // until it is there. A post that is no draft gets this cover only for the time of a reload.
  return (
    <div className={styles.cover}>
      {card.isReloading ? (
        <CircularProgress />
      ) : (
        <div data-testid=":show-teacher-draft-overlay">
          <Button variant="contained" testId=":kv-reveal-draft-button" onClick={card.toggleCover}>
            Show Draft
          </Button>
        </div>
      )}
    </div>
  );
});
