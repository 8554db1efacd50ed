/*
 * Shows a post inside its message and, when the route says so, the same post enlarged in a dialog.
 * It starts from the short form that came with the message and changes to the whole post once that
 * is loaded, which happens only when somebody opens it or turns a page. Page and payload are held
 * in the card, so card and dialog show the same place. Notes and collections have their own
 * display; other kinds get a picture that only explains itself.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ItemType } from "../../../core/records/enums";
import { useLocation } from "../../../core/routing/router";
import { getRouteSuffix } from "../../../core/routing/routing_utils";
import type { Loaded } from "../../../core/store/loaded";
import { ButtonBase } from "../../../design/core/button_base";
import { CircularProgress } from "../../../design/core/circular_progress";
import { tell } from "../../../design/dialogs/ask";
import { LinedPaper } from "../../../design/text/lined_paper";
import { CollectionFeedItem } from "../../../journal";
import { VoicePlayer } from "../../../media";
import { t } from "../../../strings";
import type { Item } from "../../graphql/records";
import { openAbove } from "../frame/menu_route";
import styles from "./attachment_card.module.css";
import { AttachmentDialog } from "./attachment_dialog";
import { toItemRecord } from "./item_record";
import { loadOrTell } from "./load_post";

export interface AttachmentTranslation {
  /** Absent where the reader needs none. */
  toggle?: () => void;
  /**
   * May be true before `text` is there; a note then goes on showing the original.
   */
  isShown: boolean;
  isLoading: boolean;
  /** What `toggle` does next. */
  label?: string;
  text?: string;
}

export interface MessageAttachmentCardProps {
  /** The post as its message tells of it: with the first page. */
  item: Item;
  /** With all its pages, once somebody wants them. */
  whole: Loaded<Item | null>;
  translation: AttachmentTranslation;
}

/** A post within its message. A press opens it. */
export default observer(function MessageAttachmentCard({
  item,
  whole,
  translation,
}: MessageAttachmentCardProps) {
  const [pageIndex, setPageIndex] = useState(0);
  const [activePayloadIndex, setActivePayloadIndex] = useState<number>();
  const { pathname } = useLocation();
  // Whether the dialog is open is kept in the route and not in state, so going back closes it. The
  // id is encoded just as `open` does it, else ids with special characters would never match.
  const isOpen = getRouteSuffix(pathname, "/item/") === encodeURIComponent(item.id);
  // Until the whole post is there, or if it turns out to be null, the message's own copy is shown.
  const shown = whole.value ?? item;
  const record = toItemRecord(shown);
  const pages = record.pages.objects;
  // The translated text goes to the first page only. It is set whether or not it is shown;
  // isTranslated tells that separately.
  if (pages[0] && translation.text) pages[0].translated_caption = translation.text;
  // One that couldn't be loaded leaves the first in sight.
  const shownIndex = pages[pageIndex] || whole.isLoading ? pageIndex : 0;

  // Loads only if pages are lacking and no load is running. With 5 pages of which 1 is here it
  // asks; once all 5 are here it doesn't, so it can be called at each press.
  const loadWhole = () => {
    if (record.num_pages > pages.length && !whole.isLoading) void loadOrTell(whole);
  };
  // The dialog opens at once with what is there, and further pages follow when they come.
  const open = (payloadIndex?: number) => {
    setActivePayloadIndex(payloadIndex);
    loadWhole();
    openAbove(`item/${encodeURIComponent(item.id)}`);
  };
  // The payload belonged to the page that is being left, so it is cleared. The index may point to
  // a page that isn't here yet: it is kept while that loads.
  const turn = (index: number) => {
    setPageIndex(index);
    setActivePayloadIndex(undefined);
    loadWhole();
  };
  // One element for both sizes. The small one opens the dialog and offers no translation; the
  // large one does the reverse and receives the payload that was pressed.
  const collection = (isLarge: boolean) => (
    <CollectionFeedItem
      item={record}
      pages={pages}
      pageIndex={shownIndex}
      onPage={turn}
      onOpenItemModal={isLarge ? undefined : ({ activePayloadIndex: index }) => open(index)}
      activePayloadIndex={isLarge ? activePayloadIndex : undefined}
      feedThumbnailImageSize={1080}
      skipBrowserLanguageCheck
      canShowTranslateButton={isLarge && translation.toggle !== undefined}
      isTranslated={translation.isShown}
      isLoadingTranslation={translation.isLoading}
      translateMessage={translation.label}
      onTranslate={translation.toggle}
    />
  );
  const isNote = shown.primaryType === ItemType.TEXT;
  // Stands after all hooks, so they run in the same order for each kind of post.
  if (!isNote && shown.primaryType !== ItemType.COLLECTION) return <OldAttachment item={shown} />;
  return (
    <div className={styles.card}>
      {isNote ? <Note item={shown} translation={translation} onOpen={() => open()} /> : collection(false)}
      {isOpen && (
        <AttachmentDialog item={item} whole={whole}>
          {isNote ? <Note item={shown} translation={translation} /> : collection(true)}
        </AttachmentDialog>
      )}
    </div>
  );
});

interface NoteProps {
  item: Item;
  translation: AttachmentTranslation;
  /** Without it the note stands open. */
  onOpen?: () => void;
}

function Note({ item: { text, audioCaptionUrl }, translation, onOpen }: NoteProps) {
  // The original stands in while a translation is asked for but has no text yet.
  const words = (translation.isShown && translation.text) || text;
  return (
    <>
      {onOpen ? (
        <ButtonBase
          className={styles.note}
          aria-label={t("common:openNoteOneUp")}
          testId=":open-note-one-up-btn"
          onClick={onOpen}
        >
          <LinedPaper text={words} disableLinks style={{ height: 260, overflow: "hidden" }} />
        </ButtonBase>
      ) : (
        <>
          <LinedPaper text={words} scrollable style={{ flex: "1 0 auto", height: "auto" }} />
          {translation.toggle && (
            <ButtonBase className={styles.translate} onClick={translation.toggle}>
              {translation.label}
              {translation.isLoading && <CircularProgress size={15} />}
            </ButtonBase>
          )}
        </>
      )}
      {audioCaptionUrl && <VoicePlayer src={audioCaptionUrl} autoPlay={false} style={{ width: "100%" }} />}
    </>
  );
}

/** Of a kind that only its own viewer knew. */
function OldAttachment({ item }: { item: Item }) {
  // Opens no dialog route and loads nothing: a press just tells that this kind can't be shown.
  const explain = () =>
    void tell({
      title: { i18nKey: "common:unableToLoadAttachmentTitle" },
      message: { i18nKey: "common:unableToLoadAttachmentMessage" },
      isTracked: true,
    });
  return (
    <ButtonBase
      className={`${styles.card} ${styles.old}`}
      instrument="clickOpenLegacyItemOneUp"
      testId=":open-legacy-item-oneup-btn"
      onClick={explain}
    >
      <img src={item.compositeImageUrl ?? undefined} alt={t("common:attachment")} />
    </ButtonBase>
  );
}
