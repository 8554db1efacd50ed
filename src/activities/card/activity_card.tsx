/*
 * Draws an activity as a card: its state or the answers waiting for approval on top, then picture,
 * name and instructions, a bar for responding, and a footer with details and a menu. ActivityCard
 * decides which parts are wanted at all, and the parts then go by the activity and the role of the
 * user. None of them keeps state of its own; as observers they redraw when the observable data
 * they read changes. Showing the answers is left to onOpen, and starting a response to respondTo.
 */
import { observer } from "mobx-react-lite";
import { Fragment, type MouseEvent, type ReactNode } from "react";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import type { Activity } from "../../core/records/activity";
import { meaningOf, type StateInClass } from "../../core/records/activity_states";
import type { ItemRecord } from "../../core/records/item";
import type { StudentRecord } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Link } from "../../design/core/link";
import { joinClasses } from "../../design/core/join_classes";
import { Add } from "../../design/icons/add";
import { Archive } from "../../design/icons/archive";
import { Attachment } from "../../design/icons/attachment";
import { Calendar } from "../../design/icons/calendar";
import { Check } from "../../design/icons/check";
import { Draft } from "../../design/icons/draft";
import { Drawing } from "../../design/icons/drawing";
import { Folder } from "../../design/icons/folder";
import { Group } from "../../design/icons/group";
import { Link as LinkIcon } from "../../design/icons/link";
import { Pin } from "../../design/icons/pin";
import { Play } from "../../design/icons/play";
import { Progress } from "../../design/icons/progress";
import { Show } from "../../design/icons/show";
import { TimeClock } from "../../design/icons/time_clock";
import { VoiceFill } from "../../design/icons/voice_fill";
import { MoreOptionsMenu } from "../../design/inputs/more_options_menu";
import { openItemPreview, posts } from "../../journal";
import { t } from "../../strings";
import styles from "./activity_card.module.css";
import { ActivityInstructions } from "./activity_instructions";
import { editActivity, menuOf } from "./card_menu";
import {
  dateText,
  detailsOf,
  hasDraft,
  hasResponded,
  isOfClass,
  isOwn,
  respondTitle,
  responsesText,
  type Detail,
} from "./card_texts";
import { respondTo, SCREEN } from "./respond";

interface ActivityCardProps {
  activity: Activity;
  /** Of the class, to name those who have it. */
  students?: readonly StudentRecord[];
  /** Opens its answers. */
  onOpen?: () => void;
  /** Already on show there. */
  hidesReview?: boolean;
  /** Elsewhere it says what the teacher has to do. */
  hidesStatus?: boolean;
  /** Somebody answers it in another tab now. */
  onRespondInTab?: () => void;
  /** Without what one could do about it: for those who are answering it already, and for families. */
  isToRead?: boolean;
}

/** An activity of a class: what is to be done, by whom, and how far they are. */
export const ActivityCard = observer(function ActivityCard({
  activity,
  students,
  onOpen,
  hidesReview,
  hidesStatus,
  onRespondInTab,
  isToRead,
}: ActivityCardProps) {
  const { name, prompt_id } = activity;
  const { source_lesson_prompt_id: lessonId = "" } = activity;
  // The link to the lesson needs three things: a lesson it came from, an activity of one's own,
  // and a session that is not an LTI one.
  const isOwnLesson = lessonId && isOwn(activity) && !isLtiSession();
  // With an empty menu its button is left out, and if there are no details either, so is the whole
  // footer.
  const menu = isToRead ? [] : menuOf(activity);
  // Either the session or the activity itself may come from an LMS; in both cases no details are
  // listed.
  const details = isLtiSession() || activity.is_from_lms_session ? [] : detailsOf(activity, students);
  return (
    <article id={`prompt-${prompt_id}`} aria-label={name} className={styles.card}>
      {!hidesStatus && <StatusBar activity={activity} onOpen={onOpen} hidesReview={hidesReview} />}
      {activity.is_pinned && (
        <div className={styles.pinned}>
          <Pin size={20} /> Pinned
        </div>
      )}
      <div className={styles.main}>
        <Preview activity={activity} />
        <div className={styles.words}>
          <h3 dir="auto" data-testid=":activity-prompt-name" className={styles.name}>
            {onOpen ? (
              <ButtonBase className={styles.open} onClick={onOpen}>
                {name}
              </ButtonBase>
            ) : (
              name
            )}
          </h3>
          {isOwnLesson && (
            <Link href={`#/activities/library?premium_activity=${encodeURIComponent(lessonId)}`}>
              {t("promptFeed:goToLessonLink")}
            </Link>
          )}
          <ActivityInstructions activity={activity} />
        </div>
      </div>
      {!isToRead && <ResponseBar activity={activity} onOpen={onOpen} onRespondInTab={onRespondInTab} />}
      {(details.length > 0 || menu.length > 0) && (
        <footer className={styles.footer}>
          <ul data-testid=":prompt-view-details" className={styles.details}>
            {details.map(({ kind, text: words }) => (
              <li key={kind}>
                {ICONS[kind]}
                <span dir="auto">{words}</span>
              </li>
            ))}
          </ul>
          {menu.length > 0 && (
            <MoreOptionsMenu
              actions={menu}
              ariaLabel={`${t("moreOptionsMenu:moreOptions")}: ${name}`}
              instrument="ActivitiesMoreOptions"
            />
          )}
        </footer>
      )}
    </article>
  );
});

/**
 * Typed by the kinds of Detail, so a new kind does not compile until it has an icon here.
 * ActivityCard stands above and can still use it, because it reads the table while drawing, after
 * the module has been evaluated.
 */
const ICONS: Record<Detail["kind"], ReactNode> = {
  date: <Calendar size={18} />,
  due: <TimeClock size={18} />,
  students: <Group size={18} />,
  folders: <Folder size={18} />,
  skills: <Progress size={18} />,
  template: <Attachment size={18} />,
};

/** The first that there is stands for the activity. */
export function pictureItemOf({ preview_item, example_item, template_item }: Activity): ItemRecord | null {
  // It matters that an item exists, not that it has a picture: a preview_item without one is still
  // chosen before an example_item that has one, and Preview may then draw nothing.
  return preview_item ?? example_item ?? template_item ?? null;
}

/** What the post is, beyond its first picture. */
export function marksOf(item: ItemRecord): ReactNode {
  // An album counts its pictures, any other post its pages. An album of 4 is marked 1 / 4, while a
  // count of 1 or a missing one gives no mark, as the number has to be greater than 1.
  const count = item.primary_item_type === "album" ? (item.album_image_count ?? 0) : item.num_pages;
  return (
    <>
      {item.video_file_url && <Play size={20} aria-label="Video icon" />}
      {item.primary_item_type === "pdf" && "PDF"}
      {(item.has_canvas_links || item.primary_item_type === "link") && (
        <LinkIcon size={20} aria-label="Link icon" />
      )}
      {item.has_canvas_audio_objects && <VoiceFill size={20} aria-label="Voice icon" />}
      {count > 1 && <span aria-label={`Page 1 of ${count}`}>1 / {count}</span>}
    </>
  );
}

const Preview = observer(function Preview({ activity }: { activity: Activity }) {
  const item = pictureItemOf(activity);
  const picture = item?.main_image_resize_key;
  const isNote = item?.primary_item_type === "text";
  // A note is shown by its text and needs no picture. Beyond this line an item that is not a note
  // has one, which picture! below relies on.
  if (!item || !(picture || isNote)) return null;
  const open = (event: MouseEvent) => {
    // The press is meant for the preview alone and should not count as one on an element around it
    // as well.
    event.stopPropagation();
    // A link post with an address opens that address in a new window. A link post without one
    // opens in the preview, as other posts do.
    const address = item.primary_item_type === "link" && item.attachment?.url;
    if (address) openURLInNewWindow(address);
    else openItemPreview({ item: posts.take(item), options: { name: activity.name } });
  };
  return (
    <ButtonBase aria-label="View Example" className={styles.preview} onClick={open}>
      {isNote ? (
        <span dir="auto" className={styles.note}>
          {item.text}
        </span>
      ) : (
        <img src={getAdjustedImageUrl(picture!, 300, 300, true)} alt="Example Preview" loading="lazy" />
      )}
      <span className={styles.marks}>{marksOf(item)}</span>
    </ButtonBase>
  );
});

type BarProps = Pick<ActivityCardProps, "activity" | "onOpen" | "hidesReview" | "onRespondInTab">;

interface StateLook {
  style?: string;
  icon: ReactNode;
  /**
   * A function, so that the date and the translation are looked up when the bar is drawn and not
   * once when the module loads.
   */
  words: (activity: Activity) => string;
}

/** What has been published is simply under way. */
const LOOKS: Record<StateInClass, StateLook | undefined> = {
  draft: { style: styles.draft, icon: <Draft size={20} />, words: () => "Saved for Later" },
  scheduled: {
    style: styles.scheduled,
    icon: <TimeClock size={20} />,
    words: (activity) => `Scheduled for: ${dateText(activity)}`,
  },
  published: undefined,
  archived: { style: styles.archived, icon: <Archive size={20} />, words: () => t("promptFeed:archived") },
};

/** Says the activity's state, or what waits for its teacher. A press anywhere on it counts. */
const StatusBar = observer(function StatusBar({ activity, onOpen, hidesReview }: BarProps) {
  const { state, unapproved_response_count: waiting = 0 } = activity;
  // The first case that fits wins: nothing outside a class, then the plain bar that is open to
  // everybody, then, for teachers alone, the bar that leads to editing or the count of waiting
  // answers. A state with a look of its own therefore hides that count: an archived activity with
  // 3 answers waiting shows that it is archived.
  if (!isOfClass(activity)) return null;
  // Undefined for a published activity and for a state that the table does not list, so both can
  // go on to the count of answers.
  const look = LOOKS[state as StateInClass];
  if (look && meaningOf(state).isShown) {
    return (
      <div className={joinClasses(styles.status, look.style)}>
        {look.icon} {look.words(activity)}
      </div>
    );
  }
  // What follows can be pressed and is a teacher's work. A student sees no bar for a state whose
  // isShown is false.
  if (!accountStore.isInstructor()) return null;
  if (look) {
    return (
      <ButtonBase
        className={joinClasses(styles.status, look.style)}
        onClick={() => void editActivity(activity)}
      >
        {look.icon}
        <span>{look.words(activity)}</span>
        <strong>Edit</strong>
      </ButtonBase>
    );
  }
  // Reached without a look. A missing count was read as 0 above, so it ends here too.
  if (!waiting) return null;
  const review = () => {
    trackScreenEvent("ActivitiesReviewResponses", SCREEN, { class_id: activity.class_id });
    onOpen?.();
  };
  // Without onOpen there is nowhere to go, so the count is still shown but the button is disabled.
  return (
    <ButtonBase className={joinClasses(styles.status, styles.waiting)} disabled={!onOpen} onClick={review}>
      <Show size={20} />
      <span>{t("promptFeed:unapprovedResponseCount", { count: waiting })}</span>
      {!hidesReview && <strong>Review</strong>}
    </ButtonBase>
  );
});

const ResponseBar = observer(function ResponseBar({ activity, onOpen, onRespondInTab }: BarProps) {
  const { state } = activity;
  const { isOpen } = meaningOf(state);
  const isInstructor = accountStore.isInstructor();
  const isStudent = accountStore.currentRole === "student";
  const hasBegun = hasDraft(activity);
  // True for students alone, so teachers see neither the check mark nor Respond Again.
  const isDone = isStudent && hasResponded(activity);
  // A teacher can add a response while the activity is published or scheduled. A student with a
  // draft can go on with it even when the activity is not open; without a draft it has to be open
  // and not yet answered. Any other role gets no button.
  const canRespond = isInstructor
    ? state === "published" || state === "scheduled"
    : isStudent && (hasBegun || (isOpen && !isDone));
  const words = responsesText(activity);
  const respond = async () => {
    trackScreenEvent("ActivitiesAddResponse", SCREEN, { class_id: activity.class_id });
    // The parent hears of it only after respondTo has finished, and only if its result is truthy.
    if (await respondTo(activity)) onRespondInTab?.();
  };
  return (
    <div className={joinClasses(styles.responses, !isInstructor && canRespond && styles.toDo)}>
      {onOpen && words ? (
        <ButtonBase className={styles.count} onClick={onOpen}>
          {isDone && <Check size={18} />}
          <Counts words={words} />
        </ButtonBase>
      ) : (
        <span className={styles.count}>
          <Counts words={words} />
        </span>
      )}
      {isDone && !hasBegun && isOpen && (
        <ButtonBase className={styles.again} onClick={() => void respond()}>
          Respond Again
        </ButtonBase>
      )}
      {canRespond && (
        <Button
          variant={isInstructor ? "outlined" : "contained"}
          color={isInstructor ? undefined : hasBegun ? "warning" : "success"}
          startIcon={hasBegun ? <Drawing size={20} /> : <Add size={20} />}
          onClick={() => void respond()}
        >
          {respondTitle(activity)}
        </Button>
      )}
    </div>
  );
});

/** Where a line ends, each number stays beside its words. */
function Counts({ words }: { words: string }) {
  // The text is cut at its commas and joined again with each part in a span of its own, so that
  // styling can keep a part on one line: "3 done, 2 waiting" gives two spans with a comma between
  // them. The parts serve as React keys, so they have to differ from one another.
  return (
    <span>
      {words.split(", ").map((count, place) => (
        <Fragment key={count}>
          {place > 0 && ", "}
          <span className={styles.whole}>{count}</span>
        </Fragment>
      ))}
    </span>
  );
}
