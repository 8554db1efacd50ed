/*
 * Draws the small card of an activity that stands at the end of the letter to colleagues. It only
 * reads the record, and leaves out the picture, the tags or the count where the activity has none.
 */
import { DISPLAY_GRADE_LEVELS } from "../../console/constants/grades";
import type { Activity } from "../../core/records/activity";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Liked } from "../../design/icons/liked";
import styles from "./shared_activity.module.css";

/** What one teacher gives another, on a small card. */
export default function SharedActivity({ activity }: { activity: Activity }) {
  const { preview_item, author, name, subjects, grade_levels, duplicate_prompts_approximate_count } =
    activity;
  const picture = preview_item?.main_image_resize_key;
  // Subjects come first, then grades. A grade without a display name is shown as it is, and a
  // missing list adds nothing.
  const tags = [
    ...(subjects?.objects.map(({ display_name }) => display_name) ?? []),
    ...(grade_levels?.map((grade) => DISPLAY_GRADE_LEVELS[grade] ?? grade) ?? []),
  ];
  // The count goes through `Boolean` because React would print a bare 0, where nothing should
  // appear.
  return (
    <div className={styles.summary}>
      {picture && <img src={getAdjustedImageUrl(picture, 200, 200, true)} alt="" />}
      <div dir="auto">
        <small>{author?.display_name}</small>
        <strong>{name}</strong>
        {tags.length > 0 && <small>{tags.join(", ")}</small>}
        {Boolean(duplicate_prompts_approximate_count) && (
          <small className={styles.saved}>
            <Liked size={16} aria-label="Saved" /> {duplicate_prompts_approximate_count}
          </small>
        )}
      </div>
    </div>
  );
}
