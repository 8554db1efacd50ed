import { observer } from "mobx-react-lite";
import { type ReactNode } from "react";
import { webHref } from "../../canvas";
import { ITEM_MODAL_IMAGE_SIZE } from "../../console/constants/sizes";
import { utilService } from "../../console/utils/util_service";
import { deviceInfo } from "../../core/environment/device_info";
import { ItemType } from "../../core/records/enums";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/palette";
import { Attachment } from "../../design/icons/attachment";
import type { Icon } from "../../design/icons/create_icon";
import { Link } from "../../design/icons/link";
import { LinedPaper } from "../../design/text/lined_paper";
import { ItemAudioCaption, ItemVideoPlayer } from "../../media";
import { getFormattedAlbumImageList } from "../records/album_images";
import { isInClassCodeGrades } from "../records/item_helpers";
import type { Post } from "../records/posts";
import { PostViewerElement } from "../viewer/post_viewer_element";
import { AlbumView } from "./album_view";
import type { FeedCard } from "./feed_card";
import styles from "./feed_item_content.module.css";

interface FeedItemContentProps {
  card: FeedCard;
  startPageIndex?: number;
  activePayloadIndex?: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  /** Stands at the end of the line below the pages. */
  aside?: ReactNode;
}

/** Of the box for which older pictures are asked. */
const FEED_IMAGE = 800;

/** The work itself, by its kind. */
export const FeedItemContent = observer(function FeedItemContent({ card, ...pages }: FeedItemContentProps) {
  const { item, place } = card;
  if (item.primary_item_type === ItemType.COLLECTION) {
    return (
      <PostViewerElement
        {...pages}
        item={item}
        isItemModal={place.notClickable}
        feedType={place.feedType}
        conversationInfo={place.conversationInfo}
        openItemModal={({ pageIndex, activePayloadIndex }) =>
          card.openItemModal(pageIndex, activePayloadIndex)
        }
      />
    );
  }
  return (
    <>
      <div className={joinClasses(styles.body, place.notClickable && styles.alone)}>
        <OlderContent card={card} />
      </div>
      {hasWords(item) && (
        <div className={styles.words}>
          <ItemAudioCaption item={{ ...item, notClickable: place.notClickable }} />
        </div>
      )}
    </>
  );
});

function hasWords({ text, audio_file_url, primary_item_type }: Post): boolean {
  return Boolean(audio_file_url || (text && primary_item_type !== ItemType.TEXT));
}

/** Posts from before there were pages. */
const OlderContent = observer(function OlderContent({ card }: { card: FeedCard }) {
  const { item, place } = card;
  const { notClickable = false } = place;
  const open = notClickable ? undefined : () => card.openItemModal();
  const size = notClickable ? ITEM_MODAL_IMAGE_SIZE : FEED_IMAGE;
  const image = item.main_image_resize_key
    ? utilService.getAdjustedImageUrl(item.main_image_resize_key, size, size, true)
    : undefined;
  const { attachment } = item;
  const { url, description } = attachment ?? {};
  switch (item.primary_item_type) {
    case ItemType.VIDEO:
      return <ItemVideoPlayer item={item} />;
    case ItemType.TEXT:
      return <Note card={card} />;
    case ItemType.ALBUM:
      return (
        <AlbumView
          images={getFormattedAlbumImageList(item.album_image_info_list, size, size)}
          onClick={open}
        />
      );
    case ItemType.LINK:
      return <Picture src={image} href={url} attachment={attachment} icon={Link} />;
    case ItemType.PDF: {
      const address = webHref(url);
      // Phones and tablets show no documents within a page.
      const { isMobileBrowser } = deviceInfo;
      if (notClickable && !isMobileBrowser && address) {
        return <iframe src={address} title={description ?? "PDF"} className={styles.frame} />;
      }
      return (
        <Picture
          src={image}
          href={isMobileBrowser ? url : undefined}
          onClick={open}
          attachment={attachment}
          icon={Attachment}
        />
      );
    }
    default:
      return <Picture src={image} onClick={open} />;
  }
});

interface PictureProps {
  src?: string;
  /** Opens in a new tab. */
  href?: string;
  onClick?: () => void;
  /** What it leads to. */
  attachment?: Post["attachment"];
  /** Of such attachments, where this one has none of its own. */
  icon?: Icon;
}

function Picture({ src, href, onClick, attachment, icon: AttachmentIcon }: PictureProps) {
  const { icon_url, description } = attachment ?? {};
  const content = (
    <>
      {src && <img src={src} alt="" draggable={false} className={styles.picture} />}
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
      aria-label={description ? undefined : "Open post in modal"}
      className={styles.surface}
      {...(address ? { href: address, target: "_blank" } : { onClick })}
    >
      {content}
    </ButtonBase>
  );
}

/** In a feed a press opens the whole note; by itself it scrolls. */
function Note({ card: { item, place, openItemModal } }: { card: FeedCard }) {
  const { notClickable = false } = place;
  const isForYoung = isInClassCodeGrades(item.grade_level);
  return (
    <>
      <LinedPaper
        text={item.text}
        scrollable={notClickable}
        className={joinClasses(styles.note, isForYoung && styles.young)}
      />
      {!notClickable && (
        <ButtonBase
          aria-label="Open post in modal"
          testId=":note-preview-clickable"
          className={styles.noteSurface}
          onClick={() => openItemModal()}
        />
      )}
    </>
  );
}
