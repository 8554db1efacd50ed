/*
 * Draws a post made of pages: the page on show, then its voice, its caption, the attachment of the
 * whole post and a last line with the translate button. The owner holds the page index, the loaded
 * pages and the state of the translation, and this code only reports presses back. Everything that
 * belongs to a page is looked up by pageIndex, so it changes together with the picture. The one
 * thing followed here is the height of the window, which limits the page outside feeds.
 */
import { observer } from "mobx-react-lite";
import { useSyncExternalStore, type ReactNode } from "react";
import { webHref } from "../../canvas";
import { isForeignLanguage } from "../../core/environment/browser_language";
import type { ItemPageRecord, ItemRecord } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { Linkify } from "../../design/text/linkify";
import { VoicePlayer } from "../../media";
import { describeItem } from "../records/item_label";
import type { PostPage } from "../records/posts";
import styles from "./collection_feed_item.module.css";
import { CollectionFeedItemPage, type PagesOnShow } from "./collection_feed_item_page";

interface CollectionFeedItemProps extends PagesOnShow<PostPage> {
  canShowTranslateButton?: boolean;
  skipBrowserLanguageCheck?: boolean;
  isTranslated?: boolean;
  isLoadingTranslation?: boolean;
  translateMessage?: string;
  /**
   * Called for both directions: the owner decides whether a press translates or goes back, and
   * changes translateMessage to suit.
   */
  onTranslate?: () => void;
  /** Stands at the end of the last line, such as the date. */
  aside?: ReactNode;
}

const FEED_HEIGHT = 410;
const VOICE_WIDTH = { width: "100%", maxWidth: 320 };

/** A post made of pages, one at a time, with what belongs to the page below it. */
export const CollectionFeedItem = observer(function CollectionFeedItem(props: CollectionFeedItemProps) {
  const { item, pages, pageIndex, onOpenItemModal } = props;
  // Read in feeds too, since a hook may not be called conditionally. Outside feeds a window 1000
  // pixels high gives the page at most 700; in feeds the limit stays at 410.
  const windowHeight = useWindowHeight();
  // Undefined while the page is not loaded. Voice and caption are then left out, but the
  // attachment and the aside stay.
  const page = pages[pageIndex];
  return (
    <>
      <CollectionFeedItemPage
        {...props}
        label={describeItem(item)}
        maxHeight={onOpenItemModal ? FEED_HEIGHT : windowHeight * 0.7}
      />
      {page?.audio_caption_url && (
        <div className={styles.voice}>
          <VoicePlayer
            src={page.audio_caption_url}
            autoPlay={false}
            aria-label="Audio Caption"
            style={VOICE_WIDTH}
          />
        </div>
      )}
      {page?.caption && (
        <p dir="auto" className={styles.caption}>
          <Linkify>{(props.isTranslated && page.translated_caption) || page.caption}</Linkify>
        </p>
      )}
      {item.attachment?.url && <AttachmentButtons attachment={item.attachment} />}
      <LastLine {...props} page={page} />
    </>
  );
});

function LastLine({ page, aside, ...props }: CollectionFeedItemProps & { page?: PostPage }) {
  // Short captions may pass for the reader's language, but whoever sees a translation must get back from it.
  const isShowingOne = props.isTranslated && page?.translated_caption;
  // A translation on show is enough by itself. Otherwise the caption must exist, which also makes
  // sure that canTranslate gets a loaded page.
  const hasTranslation =
    props.canShowTranslateButton &&
    (isShowingOne || (page?.caption !== undefined && canTranslate(props, page)));
  // Without this an empty line would still take its place below the post.
  if (!hasTranslation && !aside) return null;
  return (
    <div className={styles.lastLine}>
      {hasTranslation && (
        <ButtonBase
          className={styles.translate}
          disabled={props.isLoadingTranslation}
          onClick={props.onTranslate}
        >
          {props.translateMessage}
        </ButtonBase>
      )}
      {aside}
    </div>
  );
}

function canTranslate(
  { skipBrowserLanguageCheck, item }: Omit<CollectionFeedItemProps, "aside">,
  { text_can_translate, text_lang }: ItemPageRecord,
): boolean {
  // The page must be translatable, the post must allow it in one of two places, and the text must
  // be foreign to the reader unless that check is skipped.
  return Boolean(
    text_can_translate &&
    (item.permissions?.can_translate_text || item.text_can_translate) &&
    (skipBrowserLanguageCheck || isForeignLanguage(text_lang)),
  );
}

function AttachmentButtons({ attachment }: { attachment: NonNullable<ItemRecord["attachment"]> }) {
  const { url, source_url } = attachment;
  // canParse comes first because new URL throws on text that is no address. The pattern wants a
  // dot or the start before the name: docs.google.com passes, notgoogle.com does not.
  const isGoogles =
    source_url && URL.canParse(source_url) && /(^|\.)google\.com$/.test(new URL(source_url).hostname);
  return (
    <div className={styles.attachment}>
      <ButtonBase
        className={styles.pill}
        testId=":view-attachment-button"
        href={webHref(url) ?? ""}
        target="_blank"
      >
        View Original
      </ButtonBase>
      {source_url && (
        <ButtonBase
          className={styles.pill}
          testId=":view-attachment-source-button"
          href={webHref(source_url) ?? ""}
          target="_blank"
        >
          {isGoogles ? "View Google Doc" : "View Source Document"}
        </ButtonBase>
      )}
    </div>
  );
}

function useWindowHeight(): number {
  // The snapshot is a plain number, so a resize that leaves the height as it was draws nothing
  // anew.
  return useSyncExternalStore(followWindow, () => window.innerHeight);
}

/**
 * Stands outside the component to stay the same function; a new one at each drawing would make
 * React subscribe again every time.
 */
function followWindow(onChange: () => void): () => void {
  window.addEventListener("resize", onChange);
  return () => window.removeEventListener("resize", onChange);
}
