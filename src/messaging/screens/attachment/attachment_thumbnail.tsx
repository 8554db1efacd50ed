/*
 * Draws a post in a 4:3 box: a skeleton while there is no post, then its text on lined paper or a
 * resized picture, inside a button when a click handler is given and a plain span otherwise.
 */
import { getResizedImageUrlFromResizableUrl } from "../../../core/utils/resizable_image_url";
import { ButtonBase, type ButtonBaseProps } from "../../../design/core/button_base";
import { Skeleton } from "../../../design/core/skeleton";
import { LinedPaper } from "../../../design/text/lined_paper";
import type { Item } from "../../graphql/records";
import styles from "./attachment_thumbnail.module.css";

interface AttachmentThumbnailProps extends ButtonBaseProps {
  /** Nothing while it loads. */
  item?: Item | null;
  width: number;
}

/** A small picture of a post; with something to do it is a button. */
export function AttachmentThumbnail({ item, width, ...button }: AttachmentThumbnailProps) {
  // A width of 100 gives a height of 75. Skeleton, span and button share it, so the place keeps
  // its size when the post comes.
  const size = { width, height: (width * 3) / 4 };
  if (!item) return <Skeleton variant="rect" {...size} />;
  // A width of 100 still asks for a picture of 320 by 240, and 400 for one of 400 by 300.
  const asked = Math.max(width, 320);
  const content =
    item.primaryType === "text" ? (
      <LinedPaper text={item.text} disableLinks className={styles.note} />
    ) : (
      <img
        alt=""
        src={getResizedImageUrlFromResizableUrl(
          asked,
          (asked * 3) / 4,
          item.compositeImageResizableUrl ?? "",
          true,
        )}
      />
    );
  if (!button.onClick) {
    return (
      <span className={styles.thumbnail} style={size}>
        {content}
      </span>
    );
  }
  return (
    <ButtonBase {...button} testId=":message-attachment-thumbnail" className={styles.thumbnail} style={size}>
      {content}
    </ButtonBase>
  );
}
