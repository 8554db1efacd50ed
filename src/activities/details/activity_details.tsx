import { observer } from "mobx-react-lite";
import { useState } from "react";
import { accountService } from "../../console/account/account_service";
import { orTell } from "../../console/alerts/or_tell";
import { DISPLAY_GRADE_LEVELS } from "../../console/constants/grades";
import { PlayAudioButton } from "../../console/elements/play_audio_button";
import { featureFlagsService } from "../../console/flags/feature_flags_service";
import { getAdjustedImageUrl } from "../../console/utils/pictures";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import type { Activity } from "../../core/records/activity";
import type { ItemRecord } from "../../core/records/item";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { safeHref } from "../../core/utils/safe_href";
import { Avatar } from "../../design/core/avatar";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Board } from "../../design/icons/board";
import { Like } from "../../design/icons/like";
import { Liked } from "../../design/icons/liked";
import { Mail } from "../../design/icons/mail";
import { More } from "../../design/icons/more";
import { ZoomShortcut } from "../../design/icons/zoom_shortcut";
import { Linkify } from "../../design/text/linkify";
import { AttachmentDisplay, openItemPreview, posts } from "../../journal";
import { t } from "../../strings";
import { marksOf, pictureItemOf } from "../card/activity_card";
import { openShareWithTeachers } from "../dialogs";
import { libraryFrame } from "../library/frame";
import { libraryLocations } from "../library/locations";
import { bookmarkPrompt } from "../library_requests";
import styles from "./activity_details.module.css";
import { menuOf, removeFromMyLibrary } from "./details_menu";
import { RelatedActivities } from "./related_activities";

export interface ActivityDetailsProps {
  activity: Activity;
  classId?: string;
  /** Of a page with more of its kind. */
  relatedActivitiesUrl?: string;
  onEdit(activity: Activity): void;
  onPresent(activity: Activity): void;
  onAssign(activity: Activity): void;
  onBack(): void;
  /** The teacher's own copy, just saved. */
  onSaved(copy: Activity): void;
  openCollectionPicker(promptId: string): void;
  goToPage(path: string): void;
}

/** One activity of a library, with all that a teacher may do with it. */
export default observer(function ActivityDetails({ activity: given, ...callbacks }: ActivityDetailsProps) {
  // Once it is saved, the teacher goes on with their own copy.
  const [copy, setCopy] = useState<Activity>();
  const activity = copy ?? given;
  const props = { ...callbacks, activity };
  const { text, teacher_notes, audio_instructions_url, audio_instructions_duration } = activity;
  const { template_item: template } = activity;
  const hidesTemplate =
    !activity.example_item_id &&
    Boolean(featureFlagsService.variation(FEATURE_FLAGS.REMOVE_STUDENT_TEMPLATE));
  const { relatedActivitiesUrl } = callbacks;
  return (
    <>
      <article className={styles.paper}>
        <div className={styles.left}>
          <Preview {...props} />
          <Deeds {...props} onCopied={setCopy} />
        </div>
        <div className={styles.right}>
          <Author {...props} />
          <h1 dir="auto" data-testid=":text-activity-title">
            {activity.name}
          </h1>
          <Facts activity={activity} />
          {(text || audio_instructions_url) && (
            <section>
              <h2>Student Instructions</h2>
              <p dir="auto">
                <Linkify>{text}</Linkify>
              </p>
              {audio_instructions_url && (
                <PlayAudioButton
                  buttonText="Play Instructions"
                  audioUrl={audio_instructions_url}
                  instructionsTime={audio_instructions_duration}
                />
              )}
            </section>
          )}
          {template && !hidesTemplate && (
            <AttachmentDisplay
              attachmentItem={{ ...template, text: "Students will edit this template" }}
              title="Template"
              onClickFn={() => showLarge(template, props)}
            >
              <h2>Template</h2>
            </AttachmentDisplay>
          )}
          {teacher_notes && (
            <section>
              <h2>Teacher Notes (not visible to students)</h2>
              <p dir="auto">
                <Linkify>{teacher_notes}</Linkify>
              </p>
            </section>
          )}
          <MoreOptions {...props} />
        </div>
      </article>
      {relatedActivitiesUrl && featureFlagsService.variation(FEATURE_FLAGS.ENABLE_RELATED_ACTIVITIES) && (
        <RelatedActivities key={relatedActivitiesUrl} url={relatedActivitiesUrl} />
      )}
    </>
  );
});

const isOwn = ({ author_id }: Activity) => author_id === accountService.personId;

const isOffered = (activity: Activity) =>
  isOwn(activity) || Boolean(featureFlagsService.variation(FEATURE_FLAGS.SHOW_SHARE_BUTTON));

const isAdministrator = () => accountService.currentRole === "org_admin";

function showLarge(item: ItemRecord, { activity, onPresent, onAssign }: ActivityDetailsProps): void {
  if (item.primary_item_type === "link") {
    const address = safeHref(item.attachment?.url);
    if (address) openURLInNewWindow(address);
    return;
  }
  openItemPreview({
    item: posts.take(item),
    options: {
      name: activity.name,
      presentFn: () => onPresent(activity),
      assignShareFn: () => onAssign(activity),
      shouldShowPresentBtn: Boolean(activity.template_item_id) && isOffered(activity),
      shouldShowShareBtn: isOffered(activity),
      shareText: isAdministrator() ? "Share" : "Assign",
    },
  });
}

function Preview(props: ActivityDetailsProps) {
  const item = pictureItemOf(props.activity);
  if (!item) return null;
  const { primary_item_type, text, main_image_resize_key: picture } = item;
  return (
    <ButtonBase
      aria-label="Click to View Preview"
      testId="preview-activity-btn"
      className={styles.preview}
      onClick={() => showLarge(item, props)}
    >
      {primary_item_type === "text" ? (
        <span dir="auto" className={styles.note}>
          {text}
        </span>
      ) : (
        picture && <img src={getAdjustedImageUrl(picture, 800, 800, true)} alt="Example Preview" />
      )}
      <span className={styles.hint}>
        <ZoomShortcut size={20} /> Click to preview
      </span>
      <span className={styles.marks}>{marksOf(item)}</span>
    </ButtonBase>
  );
}

/** Assigning is what most come for. */
const Deeds = observer(function Deeds(props: ActivityDetailsProps & { onCopied: (copy: Activity) => void }) {
  const { activity, onAssign, onPresent } = props;
  const [isSaving, setSaving] = useState(false);
  const save = async () => {
    setSaving(true);
    const { prompt_id } = activity;
    libraryFrame.bridge?.didTryToBookmark(prompt_id);
    const saved = await orTell(bookmarkPrompt(prompt_id, null, props.classId));
    setSaving(false);
    if (!saved) return;
    const { duplicatedPrompt: copy, libraryInfo } = saved;
    props.onCopied(copy);
    libraryFrame.bridge?.bookmarkDidSucceed(prompt_id, copy.prompt_id);
    props.onSaved(copy);
    libraryLocations.keepInfo(libraryInfo);
    props.openCollectionPicker(copy.prompt_id);
  };
  return (
    <div className={styles.deeds}>
      {isOffered(activity) && (
        <Button
          variant="contained"
          color="primary"
          size="large"
          testId="open-share-menu-btn"
          className={styles.first}
          onClick={() => onAssign(activity)}
        >
          {isAdministrator() ? "Share" : "Assign"}
        </Button>
      )}
      {isOwn(activity) ? (
        <Button
          variant="outlined"
          startIcon={<Liked size={20} />}
          testId="unbookmark-activity-btn"
          onClick={() => void removeFromMyLibrary(props)}
        >
          Remove from My Library
        </Button>
      ) : (
        <Button
          variant="outlined"
          startIcon={isSaving ? <Liked size={20} /> : <Like size={20} />}
          testId="bookmark-activity-btn"
          disabled={isSaving}
          onClick={() => void save()}
        >
          Save Activity
        </Button>
      )}
      {activity.template_item_id && isOffered(activity) && (
        <Button
          variant="outlined"
          startIcon={<Board size={20} />}
          testId="present-to-class-btn"
          onClick={() => onPresent(activity)}
        >
          Present to Class
        </Button>
      )}
    </div>
  );
});

function Author({ activity, goToPage }: ActivityDetailsProps) {
  const { received_from_person: sender, author, public_profile_page_path: profile } = activity;
  const name = activity.public_display_name ?? sender?.display_name ?? author?.display_name;
  const photo = activity.public_profile_photo_url ?? sender?.profile_photo_url ?? author?.profile_photo_url;
  if (!name) return null;
  const content = (
    <>
      <Avatar size={40} imageOnly altText="" src={photo} />
      <span dir="auto">{name}</span>
    </>
  );
  if (!profile) return <div className={styles.author}>{content}</div>;
  return (
    <ButtonBase className={styles.author} onClick={() => goToPage(profile)}>
      {content}
    </ButtonBase>
  );
}

/** Each line only where there is something to say. */
const Facts = observer(function Facts({ activity }: { activity: Activity }) {
  const { subjects, collections } = activity;
  const names = collections?.objects.map(({ name }) => name) ?? [];
  const facts = {
    Grades: sortGrades(activity.grade_levels ?? [])
      .map((grade) => DISPLAY_GRADE_LEVELS[grade] ?? grade)
      .join(", "),
    Subjects: subjects?.objects.map(({ display_name }) => display_name).join(", "),
    Collection: names.toSorted((one, other) => one.localeCompare(other)).join(", "),
    "Shared To": sharedTo(activity),
  };
  return (
    <ul className={styles.facts}>
      {Object.entries(facts).map(
        ([label, words]) =>
          words && (
            <li key={label}>
              <strong>{label}:</strong> <span dir="auto">{words}</span>
            </li>
          ),
      )}
    </ul>
  );
});

/** "Other, Pre-K, K, 3rd". */
export function sortGrades(grades: readonly string[]): string[] {
  return grades.toSorted((one, other) => {
    const difference = Number(one) - Number(other);
    if (!Number.isNaN(difference)) return difference;
    return one > other ? -1 : 1;
  });
}

function sharedTo(activity: Activity): string {
  if (!isOwn(activity)) return "";
  const { community_submission_status, shared_district_names = [], shared_org_names = [] } = activity;
  const isInCommunity = community_submission_status === "approved";
  const sharedToList = [
    ...(isInCommunity ? ["Community Library"] : []),
    ...shared_district_names,
    ...shared_org_names,
  ];
  return sharedToList.length ? t("promptFeed:sharedTo", { sharedToList }) : "";
}

function MoreOptions(props: ActivityDetailsProps) {
  const { activity } = props;
  const [button, setButton] = useState<Element | null>(null);
  const entries = menuOf(props);
  return (
    <div className={styles.more}>
      {featureFlagsService.variation(FEATURE_FLAGS.PROMPT_DETAILS_EMAIL_ACTIVITY) && (
        <Button
          variant="outlined"
          startIcon={<Mail size={20} />}
          onClick={() => openShareWithTeachers({ activity, cta: "prompt-details" })}
        >
          Email Activity
        </Button>
      )}
      {entries.length > 0 && (
        <Button
          variant="outlined"
          startIcon={<More size={20} />}
          aria-haspopup="menu"
          aria-expanded={button !== null}
          onClick={({ currentTarget }) => setButton(currentTarget)}
        >
          More Options
        </Button>
      )}
      <Menu
        open={button !== null}
        anchorEl={button}
        aria-label="More Options Menu"
        testId="library-popup-menu"
        onClose={() => setButton(null)}
      >
        {entries.map(({ title, isDangerAction, onClick }) => (
          <MenuItem
            key={title}
            color={isDangerAction ? "error" : undefined}
            testId="library-popup-menu-item"
            onClick={() => {
              setButton(null);
              onClick?.();
            }}
          >
            {title}
          </MenuItem>
        ))}
      </Menu>
    </div>
  );
}
