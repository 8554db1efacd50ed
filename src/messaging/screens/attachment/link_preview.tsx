/*
 * Draws a card for each link of a message and has messageLinks look the links up. The effect
 * starts the look-ups, and each card observes the same store, with a spinner until the details are
 * there. With more than MOST_PREVIEWS links, or with the kill switch on, no card is drawn but the
 * look-ups still run.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { canvasLinkUtils } from "../../../canvas";
import { flagStore } from "../../../core/flags/flag_store";
import { ButtonBase } from "../../../design/core/button_base";
import { CircularProgress } from "../../../design/core/circular_progress";
import { joinClasses } from "../../../design/core/join_classes";
import styles from "./link_preview.module.css";
import { messageLinks, MOST_PREVIEWS, type MessageLink } from "./message_links";

/** Looks every address up, as the message shows only those as links that the service allows. */
export const LinkPreviews = observer(function LinkPreviews({ links }: { links: readonly MessageLink[] }) {
  const withPreview = links.length <= MOST_PREVIEWS;
  // Stands above the early return: three links are still looked up, only without screenshots. The
  // store skips a key it has already asked for, so a new array with the same links sends nothing
  // again.
  useEffect(() => {
    for (const link of links) void messageLinks.loadLink(link, withPreview);
  }, [links, withPreview]);
  if (!withPreview || flagStore.isOn("messaging-link-preview-kill-switch")) return null;
  return links.map((link) => <LinkPreview key={link.text} link={link} />);
});

const LinkPreview = observer(function LinkPreview({ link }: { link: MessageLink }) {
  // Cards exist only when withPreview is true, so this finds what the effect above has loaded.
  const details = messageLinks.find(link.text, true);
  if (!details) {
    return (
      <div className={styles.card}>
        <CircularProgress className={styles.waiting} />
      </div>
    );
  }
  // A refused address keeps its card, but without a way to open it.
  const isRefused = details.url_status === canvasLinkUtils.LINK_STATUS.BAD_WORDS_URL;
  const { title, description, image_url, encoded_image } = details as typeof details & Record<string, string>;
  const content = (
    <>
      <img src={image_url || encoded_image} alt="" title={title} />
      <span className={styles.words}>
        <b>{title}</b>
        <span className={styles.description}>{description}</span>
      </span>
    </>
  );
  return isRefused ? (
    <div className={joinClasses(styles.card, styles.refused)}>{content}</div>
  ) : (
    <ButtonBase className={styles.card} href={link.href} target="_blank">
      {content}
    </ButtonBase>
  );
});
