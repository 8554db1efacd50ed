/*
 * Draws a post as one large button: the picture if there is one, otherwise the post's own text,
 * with marks for a draft and a pin and a line that says who is tagged. It keeps no state and
 * changes nothing in the post; a click goes straight to the caller's onClick. As an observer it
 * draws again when an observable field that it has read changes.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { APPROVAL_STATUS } from "../../core/records/enums";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Draft } from "../../design/icons/draft";
import { Pin } from "../../design/icons/pin";
import { isolated } from "../../strings";
import type { Post } from "../records/posts";
import styles from "./calendar_post.module.css";

/** Of the preview, in pixels: twice what most screens show, for sharp ones. */
const SIDE = 280;

/** A post as the list of a day shows it. */
export const CalendarPost = observer(function CalendarPost(props: { item: Post; onClick: () => void }) {
  const { item, onClick } = props;
  const isDraft = item.approval_status === APPROVAL_STATUS.DRAFT;
  // Nobody tagged gives an empty string, which is falsy, so the last line falls back to
  // "Untagged". A tag for everyone goes before any names.
  const people = item.people_tags.objects.map(({ display_name }) => isolated(display_name)).join(", ");
  const picture = item.main_image_resize_key;
  return (
    <ButtonBase className={styles.post} onClick={onClick}>
      {isDraft && (
        <span className={styles.draft}>
          <Draft size={16} />
          Draft
        </span>
      )}
      {item.is_pinned && <Pin size={20} title="Pinned" className={styles.pin} />}
      {picture ? (
        <img
          src={getAdjustedImageUrl(picture, SIDE, SIDE, true)}
          alt=""
          width={SIDE}
          height={SIDE}
          className={joinClasses(styles.picture, isDraft && accountStore.isInstructor() && styles.dim)}
        />
      ) : (
        <span dir="auto" className={joinClasses(styles.picture, styles.note)}>
          {item.text}
        </span>
      )}
      <span className={styles.people}>
        {item.is_tagged_with_everyone ? "Everyone" : people || "Untagged"}
      </span>
    </ButtonBase>
  );
});
