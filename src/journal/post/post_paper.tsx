import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { ItemType } from "../../core/records/enums";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { ErrorBoundary } from "../../design/core/error_boundary";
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
  /** For whoever may, also when nothing else of it can be drawn. */
  onDelete?: () => void;
  /** What is said about it, and what one may do with it. */
  children: ReactNode;
}

/** The sheet of paper that a post lies on. It knows neither who looks at it nor where. */
export const PostPaper = observer(function PostPaper(props: PostPaperProps) {
  const { item, above, drawWork, cover, translation, onDelete, children } = props;
  const date = <time className={styles.date}>{formatDate(item.create_date * 1000, "LLL")}</time>;
  return (
    <article aria-label={describeItem(item)} className={styles.card}>
      <ErrorBoundary name="post" fallback={<BrokenPost {...{ item, onDelete }} />}>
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
      </ErrorBoundary>
    </article>
  );
});

/** The others in its list stay. */
function BrokenPost({ item, onDelete }: Pick<PostPaperProps, "item" | "onDelete">) {
  return (
    <div role="alert" className={styles.broken}>
      <div>
        This post can't be shown.
        <div dir="auto">{describeItem(item)}</div>
      </div>
      {onDelete && (
        <Button variant="outlined" color="error" onClick={onDelete}>
          {t("moreOptionsMenu:deleteItem")}
        </Button>
      )}
    </div>
  );
}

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
