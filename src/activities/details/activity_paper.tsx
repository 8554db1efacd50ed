/*
 * Lays out an activity for reading, with its picture and actions on the left and author, facts,
 * instructions, template and notes on the right. ActivityPaper hands its whole props on to Preview
 * and Author. Clicks on the picture and on the template both end in showLarge, which needs the
 * activity's name and the preview options besides the item. What one may do comes from the caller
 * as nodes and callbacks. Sections without content are left out, so a sparse activity gives a
 * short page.
 */
import { observer } from "mobx-react-lite";
import { Suspense, type ReactNode } from "react";
import { DISPLAY_GRADE_LEVELS } from "../../console/constants/grades";
import { useNewPageFocus } from "../../console/elements/new_page_focus";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import type { ItemRecord } from "../../core/records/item";
import { compareNames } from "../../core/shared/name_order";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { safeHref } from "../../core/utils/safe_href";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { Zoom } from "../../design/icons/zoom";
import { ShortcutsText } from "../../design/text/shortcuts_text";
import { AttachmentDisplay, openItemPreview, posts, type ItemImageModalOptions } from "../../journal";
import { t } from "../../strings";
import { marksOf, pictureItemOf } from "../card/activity_card";
import { ActivityInstructions } from "../card/activity_instructions";
import { isOwn } from "../card/card_texts";
import styles from "./activity_details.module.css";

// Only few activities have such notes.
const MarkdownNotes = lazyComponent(
  () => import("./markdown_notes"),
  () => false,
);

interface ActivityPaperProps {
  activity: Activity;
  /** What can be done with a post of it while it is shown large. */
  preview?: Omit<ItemImageModalOptions, "name">;
  /** Leads to the author's page. Without it they are only named. */
  goToPage?: (path: string) => void;
  /** Stands below the picture. */
  deeds?: ReactNode;
  /** Stands below the instructions: notes may be long. */
  options?: ReactNode;
}

/** All that an activity of a library says, with places for what one may do with it. */
export const ActivityPaper = observer(function ActivityPaper(props: ActivityPaperProps) {
  const { activity, deeds, options } = props;
  const heading = useNewPageFocus(activity.name);
  const { text, teacher_notes, audio_instructions_url } = activity;
  const { template_item: template } = activity;
  // The flag hides the template only where no example is set. With the flag on, an activity with
  // an example_item_id still shows its template, and one without loses the section below.
  const hidesTemplate = !activity.example_item_id && flagStore.isOn("remove-student-template");
  return (
    <article className={styles.paper}>
      <div className={styles.left}>
        <Preview {...props} />
        {deeds}
      </div>
      <div className={styles.right}>
        <Author {...props} />
        <h1 {...heading} dir="auto" data-testid=":text-activity-title">
          {activity.name}
        </h1>
        {activity.editorial_short_description && <p dir="auto">{activity.editorial_short_description}</p>}
        <Facts activity={activity} />
        {(text || audio_instructions_url) && (
          <section>
            <h2>Student Instructions</h2>
            <ActivityInstructions activity={activity} />
          </section>
        )}
        {options}
        {template && !hidesTemplate && (
          <AttachmentDisplay
            attachmentItem={template}
            caption="Students will edit this template"
            title="Template"
            onClickFn={() => showLarge(template, props)}
          >
            <h2>Template</h2>
          </AttachmentDisplay>
        )}
        {teacher_notes && (
          <section>
            <h2>Teacher Notes (not visible to students)</h2>
            <div dir="auto">
              {activity.has_markdown_notes ? (
                <Suspense fallback={teacher_notes}>
                  <MarkdownNotes notes={teacher_notes} />
                </Suspense>
              ) : (
                <ShortcutsText textToConvert={teacher_notes} bindLinks />
              )}
            </div>
          </section>
        )}
      </div>
    </article>
  );
});

/**
 * Serves the picture and the template alike. The type of the item decides: links open in a window
 * of their own, all else in the item preview.
 */
function showLarge(item: ItemRecord, { activity, preview }: ActivityPaperProps): void {
  if (item.primary_item_type === "link") {
    // An item without an attachment passes undefined here. If no address comes back, the click
    // does nothing, and the return after it keeps a link from ever reaching the preview below.
    const address = safeHref(item.attachment?.url);
    if (address) openURLInNewWindow(address);
    return;
  }
  // The name stands after the spread, so it is the activity's whatever the options hold. Without
  // preview options the spread adds nothing.
  openItemPreview({ item: posts.take(item), options: { ...preview, name: activity.name } });
}

/**
 * Without a picture item this gives null, and the left column holds only the deeds. A text item
 * shows its words in place of an image. Any other type needs a resize key for its image; without
 * one the button still stands, with its hint and marks, and can be clicked.
 */
function Preview(props: ActivityPaperProps) {
  const item = pictureItemOf(props.activity);
  if (!item) return null;
  const { primary_item_type, text, main_image_resize_key: picture } = item;
  return (
    <ButtonBase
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
        <Zoom size={20} /> Click to preview
      </span>
      <span className={styles.marks}>{marksOf(item)}</span>
    </ButtonBase>
  );
}

function Author({ activity, goToPage }: ActivityPaperProps) {
  const { received_from_person: sender, author, public_profile_page_path: profile } = activity;
  // The public name wins, then the sender's, then the author's. The photo goes through the same
  // order but by itself, so it can come from another of the three than the name does.
  const name = activity.public_display_name ?? sender?.display_name ?? author?.display_name;
  const photo = activity.public_profile_photo_url ?? sender?.profile_photo_url ?? author?.profile_photo_url;
  if (!name) return null;
  const content = (
    <>
      <Avatar size={40} imageOnly altText="" src={photo} />
      <span dir="auto">{name}</span>
    </>
  );
  // A button needs both a path and somebody to follow it. If either is missing, the same content
  // stands in a plain div, so nothing looks clickable that leads nowhere.
  if (!profile || !goToPage) return <div className={styles.author}>{content}</div>;
  return (
    <ButtonBase className={styles.author} onClick={() => goToPage(profile)}>
      {content}
    </ButtonBase>
  );
}

/** Each line only where there is something to say. */
const Facts = observer(function Facts({ activity }: { activity: Activity }) {
  const { subjects, collections } = activity;
  // Without collections this is an empty list, whose joined text is empty too, so the row for it
  // is dropped below.
  const names = collections?.objects.map(({ name }) => name) ?? [];
  // The order of the keys is the order of the rows, and each key is both the label and the React
  // key. A value that is undefined or empty leaves its row out. A grade that has no display name
  // appears as it is stored.
  const facts = {
    Grades: sortGrades(activity.grade_levels ?? [])
      .map((grade) => DISPLAY_GRADE_LEVELS[grade] ?? grade)
      .join(", "),
    Subjects: subjects?.objects.map(({ display_name }) => display_name).join(", "),
    Standards: activity.editorial_standards_description,
    "Content Overview": activity.editorial_content_overview,
    Duration: activity.editorial_duration_description,
    Languages: activity.editorial_languages_string,
    Collection: names.toSorted(compareNames).join(", "),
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
function sortGrades(grades: readonly string[]): string[] {
  // Works on a copy, so the activity's own list keeps its order. Numeric grades go by value: "9"
  // and "10" differ by -1, so 9 comes first, where a comparison as text would put 10 first.
  return grades.toSorted((one, other) => {
    const difference = Number(one) - Number(other);
    if (!Number.isNaN(difference)) return difference;
    // Reached when at least one of the two is no number. The order of text is turned round here,
    // and letters rank above digits in it, so "K" comes before "3" and "PK" before "K".
    return one > other ? -1 : 1;
  });
}

function sharedTo(activity: Activity): string {
  if (!isOwn(activity)) return "";
  const { community_submission_status, shared_district_names = [], shared_org_names = [] } = activity;
  const isInCommunity = community_submission_status === "approved";
  // The community comes first, then districts, then organizations. An approved activity shared
  // with a district "North" gives "Community Library" and "North"; any other submission status
  // adds no community entry. An empty list ends in an empty text, which makes Facts drop the row.
  const sharedToList = [
    ...(isInCommunity ? ["Community Library"] : []),
    ...shared_district_names,
    ...shared_org_names,
  ];
  return sharedToList.length ? t("promptFeed:sharedTo", { sharedToList }) : "";
}
