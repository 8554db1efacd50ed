import { Suspense, useEffect, useState, type CSSProperties } from "react";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { ItemPageRecord, ItemRecord } from "../../core/records/item";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { CircularProgress } from "../../design/core/circular_progress";
import { GestureDiv } from "../../design/gestures/gesture_div";
import {
  createGestureHandlers,
  isSwipeLeft,
  isSwipeRight,
  type GestureHandlers,
} from "../../design/gestures/touch_gestures";
import { useResize } from "../../design/gestures/use_resize";
import { controlsWhenReady } from "../../media";
import { describePage } from "../records/item_label";
import { ClickMapView } from "./click_map_view";
import styles from "./collection_feed_item.module.css";
import { fitImage } from "./fit_image";
import { PageImage } from "./page_image";
import { PagingView } from "./paging_view";

/** As much of a post as its pages need. */
type ViewedPost = Pick<ItemRecord, "item_id"> & Partial<Omit<ItemRecord, "comments" | "pages">>;

export type OpenPost = (place: { pageIndex: number; activePayloadIndex?: number }) => void;

const OneUpPage = lazyComponent(() => import("./one_up_page"));

export interface PagesOnShow<Page extends ItemPageRecord = ItemPageRecord> {
  item: ViewedPost;
  /** Those that are loaded, in order. */
  pages: readonly Page[];
  pageIndex: number;
  /** Asks the owner to show that page, and to load it where it must. */
  onPage: (index: number) => void;
  /** In feeds, where the page is small and a press opens the post. Without it the page works by itself. */
  onOpenItemModal?: OpenPost;
  /** The film on the first page shown that plays at once. */
  activePayloadIndex?: number;
  /** Width and height of the box for which feeds ask the picture. */
  feedThumbnailImageSize: number;
  onSetContentZoomed?: (isZoomed: boolean) => void;
  animateFeedItemPagingButtons?: boolean;
}

interface CollectionFeedItemPageProps extends PagesOnShow {
  /** What the post is, for screen readers. */
  label: string;
  maxHeight: number;
}

/** The page on show, and the ways to the others: buttons, keys and swipes. */
export function CollectionFeedItemPage(props: CollectionFeedItemPageProps) {
  const { item, pages, pageIndex, onPage, onSetContentZoomed, maxHeight } = props;
  const [area, setArea] = useState<HTMLElement | null>(null);
  const { width } = useResize(area);
  const [startPageIndex] = useState(pageIndex);
  const [isFreshlyOpened, setFreshlyOpened] = useState(true);
  const [isZoomed, setZoomed] = useState(false);
  // Otherwise a finger on the film's controls would turn the page.
  const [isVideoPlaying, setVideoPlaying] = useState(false);
  /** Those that somebody has turned away from, by their ids. */
  const [turnedPages, setTurnedPages] = useState<ReadonlySet<string>>(() => new Set());
  const pageCount = item.num_pages ?? 1;
  const page = pages[pageIndex];

  const goToIndex = (index: number) => {
    if (index < 0 || index >= pageCount) return;
    setFreshlyOpened(false);
    if (page) setTurnedPages(new Set(turnedPages).add(page.item_page_id));
    onPage(index);
  };
  const zoom = (isNowZoomed: boolean) => {
    setZoomed(isNowZoomed);
    onSetContentZoomed?.(isNowZoomed);
  };
  const swipes = useSwipes(pageCount > 1 && !isVideoPlaying && !isZoomed, (step) =>
    goToIndex((pageIndex + step + pageCount) % pageCount),
  );

  const drawPage = () => {
    if (!width) return null;
    if (!page) return <CircularProgress size={50} className={styles.waiting} />;
    const { item_id: itemId } = item;
    if (page.video_url) return <PageVideo page={page} onPlay={() => setVideoPlaying(true)} />;
    const { label, onOpenItemModal } = props;
    if (onOpenItemModal) {
      return (
        <ClickMapView
          {...{ itemId, page, fit, label }}
          thumbnailSize={props.feedThumbnailImageSize}
          onOpen={(activePayloadIndex) => onOpenItemModal({ pageIndex, activePayloadIndex })}
        />
      );
    }
    const isStart = isFreshlyOpened && pageIndex === startPageIndex;
    const words = describePage(label, page, item);
    const picture = <PageImage {...{ itemId, page, fit }} src={page.composite_image_url} alt={words} />;
    return (
      // Without its script the page can be looked at, and what stands around it stays.
      <Suspense fallback={picture}>
        <OneUpPage
          key={page.item_page_id}
          {...{ itemId, page, pages, pageIndex, pageCount, fit, goToIndex }}
          label={words}
          activePayloadIndex={isStart ? props.activePayloadIndex : undefined}
          onVideoPlaying={setVideoPlaying}
          onZoomed={zoom}
        />
      </Suspense>
    );
  };

  const fitPage = (shown?: ItemPageRecord) => fitImage(shown?.composite_image_size ?? {}, width, maxHeight);
  const heightOf = (shown: ItemPageRecord) => (shown.video_url ? maxHeight : fitPage(shown).height);
  const fit = fitPage(page);
  // Were a lower page to make it smaller, the buttons would jump away from under the pointer.
  const turnedHeights = pages.filter(({ item_page_id }) => turnedPages.has(item_page_id)).map(heightOf);
  const keptHeight = Math.max(0, ...turnedHeights);
  const height = page ? heightOf(page) : keptHeight || maxHeight;
  return (
    <GestureDiv gestures={swipes} {...(swipes.length && SIDEWAYS)}>
      <PagingView
        count={pageCount}
        index={pageIndex}
        onTurn={goToIndex}
        hasNarrowButtons={props.animateFeedItemPagingButtons}
      >
        <div
          ref={setArea}
          className={styles.page}
          style={{ height, "--keptHeight": `${keptHeight}px` } as CSSProperties}
        >
          {drawPage()}
        </div>
      </PagingView>
    </GestureDiv>
  );
}

function PageVideo({ page, onPlay }: { page: ItemPageRecord; onPlay: () => void }) {
  return (
    // eslint-disable-next-line jsx-a11y/media-has-caption -- most films of children have none
    <video
      ref={controlsWhenReady}
      playsInline
      preload="none"
      src={page.video_url}
      poster={page.composite_image_url}
      controlsList={isMobileWebviewApp() ? "nodownload" : undefined}
      className={styles.video}
      onPlay={onPlay}
    />
  );
}

/** The browser leaves moves to the side to us, and scrolls up and down without waiting for the page. */
const SIDEWAYS = { options: { passive: true }, style: { touchAction: "pan-y pinch-zoom" } };

/** That of a voice follows the finger by itself. */
const isOnBar = ({ target }: Event) => (target as Element).closest("[data-touch-view]") !== null;

const NO_SWIPES: readonly GestureHandlers[] = [];

/** The handlers stay the same from one drawing to the next, or a finger would lose its way. */
function useSwipes(isOn: boolean, turn: (step: number) => void): readonly GestureHandlers[] {
  const [{ handlers, follow }] = useState(() => {
    let latest = turn;
    const swipe = (isValid: typeof isSwipeLeft, step: number) =>
      createGestureHandlers({
        isValid: (test) => !isOnBar(test.event) && isValid(test),
        onGesture: () => latest(step),
        preventsScrolling: false,
      });
    return {
      handlers: [swipe(isSwipeRight, -1), swipe(isSwipeLeft, 1)],
      follow: (next: typeof turn) => {
        latest = next;
      },
    };
  });
  useEffect(() => follow(turn));
  return isOn ? handlers : NO_SWIPES;
}
