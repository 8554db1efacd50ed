import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ItemType } from "../../core/records/enums";
import { ButtonBase } from "../../design/core/button_base";
import { Activities } from "../../design/icons/activities";
import { t } from "../../strings";
import { formatDate } from "../../strings/dates";
import { describeItem } from "../records/item_label";
import type { Post } from "../records/posts";
import styles from "./post_paper.module.css";

interface PostPaperProps {
  item: Post;
  /** Banners, whose work it is, and which activity it answers. */
  above?: ReactNode;
  /** The work itself. The date stands at the end of the last line below its pages. */
  drawWork: (date: ReactNode) => ReactNode;
  /** Hides the work, which then can't be used either. */
  cover?: ReactNode;
  /** Beside the date. */
  translation?: ReactNode;
  /** What is said about it, and what one may do with it. */
  children: ReactNode;
}

/** The sheet of paper that a post lies on. It knows neither who looks at it nor where. */
export const PostPaper = observer(function PostPaper(props: PostPaperProps) {
  const { item, above, drawWork, cover, translation, children } = props;
  const date = <time className={styles.date}>{formatDate(item.create_date * 1000, "LLL")}</time>;
  return (
    <article aria-label={describeItem(item)} className={styles.card}>
      {above}
      <div className={styles.work}>
        <div inert={Boolean(cover)}>{drawWork(date)}</div>
        {cover}
      </div>
      {item.primary_item_type !== ItemType.COLLECTION && (
        <div className={styles.lastLine}>
          {translation}
          {date}
        </div>
      )}
      {children}
    </article>
  );
});

interface ActivityLineProps {
  name: string;
  disabled?: boolean;
  /** Opens the activity. */
  onClick?: () => void;
}

/** Which activity the post answers. */
export function ActivityLine({ name, ...press }: ActivityLineProps) {
  const content = (
    <>
      <Activities size={20} />
      <span className={styles.activityName}>
        {t("common:postInResponseToBanerTitle", { parentPostName: name })}
      </span>
    </>
  );
  if (!press.onClick) return <p className={styles.activity}>{content}</p>;
  return (
    <ButtonBase className={styles.activity} {...press}>
      {content}
    </ButtonBase>
  );
}
