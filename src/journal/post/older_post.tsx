import { observer } from "mobx-react-lite";
import { webHref } from "../../canvas";
import { deviceInfo } from "../../core/environment/device_info";
import { ItemType } from "../../core/records/enums";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Attachment } from "../../design/icons/attachment";
import type { Icon } from "../../design/icons/create_icon";
import { Link } from "../../design/icons/link";
import { LinedPaper } from "../../design/text/lined_paper";
import { ItemAudioCaption, ItemVideoPlayer } from "../../media";
import { isInClassCodeGrades } from "../records/item_helpers";
import { nameDeed } from "../records/item_label";
import type { Post } from "../records/posts";
import { AlbumView } from "./album_view";
import styles from "./older_post.module.css";

interface OlderPostProps {
  item: Post;
  /** Shows it by itself, for whoever has pressed on it. Without it the post is there already, as large as it can be. */
  onOpen?: () => void;
  /** Width and height of the box for which pictures are asked in a feed. */
  feedImageSize?: number;
}

// Width and height of the box for which the service makes the picture.
const FEED_IMAGE_SIZE = 800;
const ALONE_IMAGE_SIZE = 1600;
const OPEN = "Open post in modal";

/** The work itself, of posts from before there were pages, by its kind. */
export const OlderPost = observer(function OlderPost(props: OlderPostProps) {
  const { item, onOpen } = props;
  return (
    <>
      <div className={joinClasses(styles.body, !onOpen && styles.alone)}>
        <Content {...props} />
      </div>
      {hasWords(item) && (
        <div className={styles.words}>
          <ItemAudioCaption item={{ ...item, notClickable: !onOpen }} />
        </div>
      )}
    </>
  );
});

function hasWords({ text, audio_file_url, primary_item_type }: Post): boolean {
  return Boolean(audio_file_url || (text && primary_item_type !== ItemType.TEXT));
}

const Content = observer(function Content({ item, onOpen, feedImageSize = FEED_IMAGE_SIZE }: OlderPostProps) {
  const size = onOpen ? feedImageSize : ALONE_IMAGE_SIZE;
  const image = item.main_image_resize_key
    ? getAdjustedImageUrl(item.main_image_resize_key, size, size, true)
    : undefined;
  const { attachment } = item;
  const { url, description } = attachment ?? {};
  const label = nameDeed(OPEN, item);
  switch (item.primary_item_type) {
    case ItemType.VIDEO:
      return <ItemVideoPlayer item={item} />;
    case ItemType.TEXT:
      return <Note item={item} onOpen={onOpen} />;
    case ItemType.ALBUM:
      return <AlbumView images={item.album_image_info_list} size={size} onClick={onOpen} label={label} />;
    case ItemType.LINK:
      return (
        <Picture src={image} href={url} attachment={attachment} icon={Link} testId=":link-preview-image" />
      );
    case ItemType.PDF: {
      const address = webHref(url);
      // Phones and tablets show no documents within a page.
      const { isMobileBrowser } = deviceInfo;
      if (!onOpen && !isMobileBrowser && address) {
        return <iframe src={address} title={description ?? "PDF"} className={styles.frame} />;
      }
      return (
        <Picture
          src={image}
          href={isMobileBrowser ? url : undefined}
          onClick={onOpen}
          label={label}
          attachment={attachment}
          icon={Attachment}
        />
      );
    }
    default:
      return <Picture src={image} onClick={onOpen} label={label} testId=":feed-item" />;
  }
});

interface PictureProps {
  src?: string;
  /** Opens in a new tab. */
  href?: string;
  onClick?: () => void;
  /** Says what a press does, where it has no description. */
  label?: string;
  /** What it leads to. */
  attachment?: Post["attachment"];
  /** Of such attachments, where this one has none of its own. */
  icon?: Icon;
  testId?: string;
}

function Picture({ src, href, onClick, label, attachment, icon: AttachmentIcon, testId }: PictureProps) {
  const { icon_url, description } = attachment ?? {};
  const content = (
    <>
      {src && <img src={src} alt="" data-testid={testId} draggable={false} className={styles.picture} />}
      {description && (
        <span className={styles.description}>
          {icon_url ? (
            <img src={icon_url} alt="" width={20} height={20} />
          ) : (
            AttachmentIcon && <AttachmentIcon size={20} />
          )}
          <span dir="auto" className={styles.descriptionWords}>
            {description}
          </span>
        </span>
      )}
    </>
  );
  const address = webHref(href);
  if (!address && !onClick) return <div className={styles.surface}>{content}</div>;
  return (
    <ButtonBase
      aria-label={description ? undefined : label}
      className={styles.surface}
      {...(address ? { href: address, target: "_blank" } : { onClick })}
    >
      {content}
    </ButtonBase>
  );
}

/** In a feed a press opens the whole note. By itself it takes the keys, which then scroll the post. */
const Note = observer(function Note({ item, onOpen }: OlderPostProps) {
  const { text, grade_level } = item;
  const isForYoung = isInClassCodeGrades(grade_level);
  return (
    <>
      <LinedPaper
        text={text}
        scrollable={!onOpen}
        className={joinClasses(styles.note, onOpen && styles.opening, isForYoung && styles.young)}
        testId={onOpen ? undefined : ":note-preview-notClickable"}
      />
      {onOpen && (
        <ButtonBase
          aria-label={nameDeed(OPEN, item)}
          testId=":note-preview-clickable"
          className={styles.noteSurface}
          onClick={onOpen}
        />
      )}
    </>
  );
});
