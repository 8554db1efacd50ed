/*
 * Draws the row of buttons under a post and swaps it for a comment form while a draft is held in
 * state. What a person may do is asked of may, and the same card goes down to the like, tag, blog
 * and options parts, which observe it themselves. Liking and commenting first pass isSignedIn,
 * which sends a visitor to the login page; only after that is it settled who likes or writes.
 * Closing the form drops the draft from the state and brings the buttons back.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { webHref } from "../../canvas";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { ItemType } from "../../core/records/enums";
import { BLOG_TAG_ID, FLAG_TAG_ID } from "../../core/records/item";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { CircularProgress } from "../../design/core/circular_progress";
import { joinClasses } from "../../design/core/join_classes";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { Blog } from "../../design/icons/blog";
import { Comment } from "../../design/icons/comment";
import { Expand } from "../../design/icons/expand";
import { Folder } from "../../design/icons/folder";
import { Like } from "../../design/icons/like";
import { Liked } from "../../design/icons/liked";
import { PrivateNote } from "../../design/icons/private_note";
import { Progress } from "../../design/icons/progress";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { t } from "../../strings";
import { openTaggedSkillsEditor, openPrivateNotes } from "../dialogs";
import {
  type LoginAction,
  emailNotificationService,
} from "../../console/navigation/email_notification_service";
import { PostAction, type PostActionProps } from "../post/post_action";
import { getActingPersonId, pickStudent } from "../records/acting_person";
import { COMMENT_ENDPOINTS, newComment } from "../records/comments";
import type { Draft, Writer } from "../records/draft";
import { nameDeed } from "../records/item_label";
import { isLikedBy, setLiked } from "../records/likes";
import { CommentForm } from "./comment_form";
import type { FeedCard } from "./feed_card";
import styles from "./feed_item_footer.module.css";
import { openVoiceComment } from "./open_voice_comment";
import { getPostOptions, may } from "./post_options";
import { publishToBlog } from "./publish_to_blog";

/**
 * Written and spoken comments both take their endpoint from here, so a card shown on a blog sends
 * either kind to the blog.
 */
const endpointOf = ({ isOnBlog }: FeedCard) => COMMENT_ENDPOINTS[isOnBlog ? "blog" : "journal"];

/** What one may do with a post. While somebody writes a comment, there is room for nothing else. */
export const FeedItemFooter = withScreenTracking("feedTab")(
  observer(function FeedItemFooter({ card }: { card: FeedCard }) {
    const draftOf = (writer: Writer) => newComment(card.item, writer, endpointOf(card));
    // Words that were begun here stand in their field again.
    const [draft, setDraft] = useState<Draft | null>(() => {
      const { authUser } = accountStore;
      // A visitor passes may for can_comment, so the test of authUser is what keeps a draft from
      // being made without a writer. A draft with nothing begun is let go, and the buttons show.
      const begun = authUser && may(card, "can_comment") ? draftOf(authUser) : null;
      return begun?.isBegun ? begun : null;
    });
    // The ref keeps the value of the first render: true when the form came back with begun words,
    // and takesFocus is then false.
    const isResumed = useRef(draft !== null);
    // Without a writer, as when a visitor is sent to sign in, no draft is set and the buttons
    // stay.
    const comment = () => void findWriter(card).then((writer) => writer && setDraft(draftOf(writer)));
    // Reads the latest card and draft without making them dependencies of the effect below. A
    // resumed draft goes first, so beginsComment can't replace words already begun.
    const begin = useEffectEvent(() => {
      if (card.place.beginsComment && !draft && may(card, "can_comment")) comment();
    });
    // The empty list ties this to mounting: a later render with beginsComment still set doesn't
    // reopen a form that was closed.
    useEffect(() => begin(), []);
    // Resetting the ref matters for the next form, which is opened by a press and should take the
    // focus even if the one before was resumed.
    const close = () => {
      isResumed.current = false;
      setDraft(null);
    };
    return (
      <footer className={joinClasses(styles.footer, "qv-item-footer")}>
        {draft ? (
          <CommentForm
            draft={draft}
            takesFocus={!isResumed.current}
            onClose={close}
            onRecord={() => {
              // The draft's writer is passed along, so a student picked for the text needn't pick
              // their name again for the recording.
              const target = { endpoint: endpointOf(card), item: card.item, userId: draft.writer?.person_id };
              // Somebody may have begun to write meanwhile.
              openVoiceComment(target, () => draft.isBegun || close());
            }}
          />
        ) : (
          <>
            {may(card, "can_like") && <LikeButton card={card} />}
            {may(card, "can_comment") && (
              <Action
                icon={Comment}
                className={joinClasses(styles.comment, "qv-btn-show-comment")}
                aria-label={t("comments:addComment")}
                instrument="clickCommentPost"
                onClick={comment}
              >
                {t("journalFeed:comment")}
              </Action>
            )}
            <TagButtons card={card} />
            <Options card={card} />
          </>
        )}
      </footer>
    );
  }),
);

/**
 * Joins the footer's own class to the caller's; the other props reach PostAction unchanged.
 */
function Action({ className, ...props }: PostActionProps) {
  return <PostAction {...props} className={joinClasses(styles.action, className)} />;
}

/** What one sees is also what one can say to the device. */
const withCount = (label: string, count: number) => (count > 0 ? `${label}, ${count}` : label);

/**
 * A wish of null means nothing is under way. On a post not yet liked, a press by the signed-in
 * person sets it to true, which fills the heart and disables the button; once setLiked is done,
 * null lets the item's own likes decide again.
 */
const LikeButton = observer(function LikeButton({ card: { item } }: { card: FeedCard }) {
  // The heart answers at once; the names of others come with the reply.
  const [wish, setWish] = useState<boolean | null>(null);
  // Only null falls through here, so a wish of false, a like being taken back, still wins over the
  // likes on the item.
  const isLiked = wish ?? isLikedBy(item, accountStore.personId);
  const toggle = async () => {
    if (!isSignedIn("like")) return;
    // The acting person can differ from the account, and when there is none the press changes
    // nothing.
    const personId = await getActingPersonId(item.class_id);
    if (!personId) return;
    // Asked for the acting person and not taken from isLiked, which stands for the account. If the
    // account's heart is empty but the acting person already likes the post, this gives false and
    // their like is removed.
    const isToBeLiked = !isLikedBy(item, personId);
    // For somebody else the heart stays as it is, since it shows the account's own like.
    if (personId === accountStore.personId) setWish(isToBeLiked);
    await setLiked(item, personId, isToBeLiked);
    setWish(null);
  };
  return (
    <Action
      icon={isLiked ? Liked : Like}
      className={joinClasses(isLiked && styles.on, "qv-btn-like")}
      aria-label={
        isLiked ? `${t("journalFeed:liked")}, ${t("journalFeed:removeLike")}` : t("journalFeed:addLike")
      }
      aria-pressed={isLiked}
      instrument="clickLikePost"
      disabled={wish !== null}
      onClick={() => void toggle()}
    >
      <span className={styles.hiddenOnPhones}>{t(isLiked ? "journalFeed:liked" : "journalFeed:like")}</span>
    </Action>
  );
});

/** Otherwise the sign-in leads back to the post, and to what somebody wanted there. */
function isSignedIn(action: LoginAction): boolean {
  if (accountStore.isLoggedIn()) return true;
  // The action is handed over before the path changes, while the visitor is still at the post.
  emailNotificationService.performActionWhenAuthenticated(action);
  // Encoding turns the whole path into one segment: /a/b leads to /login/%2Fa%2Fb, so its slashes
  // aren't read as parts of the login route.
  router.location.setPath(`/login/${encodeURIComponent(router.location.path)}`);
  return false;
}

/**
 * Being signed in doesn't mean there is a current user. Without one, a student of the post's class
 * is picked as the writer.
 */
async function findWriter({ item }: FeedCard): Promise<Writer | undefined> {
  if (!isSignedIn("comment")) return undefined;
  return accountStore.currentUser ?? pickStudent(item.class_id);
}

const TagButtons = observer(function TagButtons({ card }: { card: FeedCard }) {
  const { item, place, isInstructor } = card;
  // Instructors get the notes button as soon as there are notes, even without its permission;
  // others depend on the permission alone.
  const notes = item.num_private_notes ?? 0;
  // At zero the button is given null in place of the number, because React would print a bare 0.
  // The folder count does the same.
  const skills = item.num_assessments ?? 0;
  // The blog and flag tags share this list with the folders and don't count: one folder and the
  // blog tag give 1.
  const folders = (item.tag_ids ?? []).filter((id) => id !== BLOG_TAG_ID && id !== FLAG_TAG_ID).length;
  // The class id is read from the route at the moment of the press, not when the buttons are
  // drawn.
  const track = (event: string) =>
    trackScreenEvent(event, "ClassJournalFeed", { class_id: router.current?.params.classId });
  return (
    <>
      {(may(card, "is_private_note_button_visible") || (notes > 0 && isInstructor)) && (
        <Action
          icon={PrivateNote}
          aria-label={withCount(t("journalFeed:addPrivateNote"), notes)}
          onClick={() => {
            track("PostAddPrivateNote");
            openPrivateNotes({ item });
          }}
        >
          {notes > 0 && <span className={styles.hiddenOnPhones}>{notes}</span>}
        </Action>
      )}
      {may(card, "can_tag_skill") && (
        <Action
          icon={Progress}
          aria-label={withCount(t("journalFeed:tagSkills"), skills)}
          onClick={() => {
            track("PostTagSkill");
            openTaggedSkillsEditor({ item, onSkillsUpdate: place.onSkillsUpdateFn });
          }}
        >
          {skills || null}
        </Action>
      )}
      {may(card, "can_edit_folder") && (
        <Action
          icon={Folder}
          aria-label={withCount(t("journalFeed:tagFolders"), folders)}
          onClick={() => {
            track("PostTagFolder");
            card.openTaggedFoldersEditor();
          }}
        >
          {folders || null}
        </Action>
      )}
      {may(card, "can_blog") && <BlogButton card={card} />}
    </>
  );
});

const BlogButton = observer(function BlogButton({ card }: { card: FeedCard }) {
  const { isBusy, run } = useOneAtATime();
  const isPublished = Boolean(card.item.published_to_blog);
  // The spinner stands in for the button while isBusy is set, so there is nothing to press a
  // second time.
  if (isBusy) return <CircularProgress size={22} className={styles.busy} />;
  return (
    <Action
      icon={Blog}
      aria-label={t(isPublished ? "journalFeed:removeFromBlog" : "journalFeed:addToBlog")}
      aria-pressed={isPublished}
      className={isPublished ? styles.published : undefined}
      onClick={() => void run(() => publishToBlog(card))}
    />
  );
});

const Options = observer(function Options({ card }: { card: FeedCard }) {
  const { item, place } = card;
  const options = getPostOptions(card);
  // The link needs a place where the post isn't clickable, a PDF as its type and an address from
  // webHref; failing one of these, pdf is undefined.
  const pdf =
    place.notClickable && item.primary_item_type === ItemType.PDF ? webHref(item.attachment?.url) : undefined;
  // Either part is reason enough to show the span, so a PDF keeps its link even when
  // getPostOptions gives an empty list.
  if (!pdf && !options.length) return null;
  return (
    <span className={styles.end}>
      {pdf && <Action icon={Expand} aria-label="Open PDF" href={pdf} target="_blank" />}
      {options.length > 0 && (
        <MoreOptionsMenu
          actions={options}
          ariaLabel={nameDeed(t("moreOptionsMenu:moreOptions"), item)}
          instrument="clickFeedPostOptions"
        />
      )}
    </span>
  );
});
