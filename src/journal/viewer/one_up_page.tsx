import { useEffect, useEffectEvent, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { loggingService } from "../../core/logging/logging_service";
import type { CompositeImageHotspot, ItemPageRecord } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { useKeyPress } from "../../design/events/use_key_press";
import { fromWidth } from "../../design/layout/size_class";
import { worksByKeys } from "../../design/overlays/kept_focus";
import { VideoPlayer } from "../../media";
import { boxStyle, findAction, HotSpotLayer } from "./click_map_view";
import styles from "./click_map_view.module.css";
import type { FittedImage } from "./fit_image";
import { getButtonSize, getHotSpotBox, getVideoBox } from "./hot_spot_geometry";
import { PageImage } from "./page_image";
import { resolveLink, type PageLink } from "./page_links";
import { HotSpotButtons, type Highlight } from "./hot_spot_buttons";
import { useZoom } from "./use_zoom";

interface OneUpPageProps {
  itemId: string;
  page: ItemPageRecord;
  pages: readonly ItemPageRecord[];
  pageIndex: number;
  pageCount: number;
  fit: FittedImage;
  label: string;
  /** The film that plays at once. */
  activePayloadIndex?: number;
  goToIndex: (index: number) => void;
  onVideoPlaying: (isPlaying: boolean) => void;
  onZoomed: (isZoomed: boolean) => void;
}

/** A page by itself: it can be enlarged, and its films, voices and links work. */
export default function OneUpPage(props: OneUpPageProps) {
  const { itemId, page, pages, pageIndex, pageCount, fit, label, goToIndex, onVideoPlaying } = props;
  const [activeVideo, setActiveVideo] = useState(props.activePayloadIndex ?? -1);
  const [activeVoice, setActiveVoice] = useState(-1);
  const [highlight, setHighlight] = useState<Highlight>(null);
  const video = useRef<HTMLVideoElement>(null);
  const playRegion = useRef<HTMLDivElement>(null);
  const [places] = useState(() => new Map<string, number>());
  const zoom = useZoom(props.onZoomed);
  const hotSpots = page.composite_image_map?.compositeImageMap ?? [];
  const size = getButtonSize(fromWidth(fit.width));

  const isVideoPlaying = activeVideo >= 0;
  const tellPlaying = useEffectEvent(onVideoPlaying);
  useEffect(() => {
    if (!isVideoPlaying) return undefined;
    tellPlaying(true);
    // A voice or another page ends it, too.
    return () => tellPlaying(false);
  }, [isVideoPlaying]);

  useEffect(() => {
    const region = playRegion.current;
    const { activeElement } = document;
    // Of a film that was opened from the feed the keys reach only the post around it, unless somebody writes by now.
    if (!activeElement?.contains(region)) return;
    // After a press Safari would show the focus, and the film keep its buttons over the picture.
    if (worksByKeys() || !activeElement.matches(":focus-visible")) region?.focus({ preventScroll: true });
  }, []);
  // Then the post has it, where Space means the film, too.
  useKeyPress(" ", (event) => {
    const region = playRegion.current;
    if (!region || event.target === region || !(event.target as Element).contains(region)) return;
    event.preventDefault();
    if (!event.repeat) region.click();
  });

  const playVideo = (index: number) => {
    // Phones let a press start a film only while it lasts.
    flushSync(() => {
      setActiveVoice(-1);
      setHighlight(null);
      setActiveVideo(index);
    });
    // The button that had it is gone.
    playRegion.current?.focus({ preventScroll: true });
    video.current?.play().catch((error: unknown) => {
      loggingService.warn("Video Player play promise failed", {
        error,
        origin: "Collection feed item page",
      });
    });
  };
  const exitVideo = (event?: Event) => {
    // One may write about a film while it plays.
    if (event?.target instanceof Element && event.target.closest(COMMENTING)) return;
    video.current?.pause();
    setActiveVideo(-1);
  };

  return (
    <div ref={zoom.box} className={styles.zoomBox}>
      <div ref={zoom.content} className={styles.zoomContent}>
        <PageImage itemId={itemId} page={page} src={page.composite_image_url} fit={fit} alt={label} />
        <HotSpotLayer fit={fit}>
          {hotSpots.map((hotSpot, index) => {
            const film = findAction(hotSpot, "video");
            if (!film) return null;
            const logData = {
              itemId,
              itemPageId: page.item_page_id,
              assetS3Id: film.videoSrc_S3id,
              origin: "Error on video element in collection feed item",
            };
            const { width, height, ...box } = getVideoBox(hotSpot, fit.scale);
            return index === activeVideo ? (
              <VideoPlayer
                // eslint-disable-next-line react/no-array-index-key -- a hot spot is its place in the list
                key={index}
                videoRef={video}
                playPauseRegionRef={playRegion}
                places={places}
                src={film.videoSrc ?? ""}
                captions={film.captions}
                isTranscoding={film.is_transcoding}
                autoPlay
                width={width}
                height={height}
                angle={box.angle}
                style={{ ...FILM, ...boxStyle({ width, height, ...box }) }}
                controlsList={isMobileWebviewApp() ? "nodownload" : undefined}
                logData={logData}
                exitPlayback={exitVideo}
              />
            ) : (
              <ButtonBase
                // eslint-disable-next-line react/no-array-index-key -- a hot spot is its place in the list
                key={index}
                testId=":watch-video"
                aria-label="Watch Video"
                className={joinClasses(styles.hotSpot, styles.lively)}
                style={boxStyle(getHotSpotBox(hotSpot, fit.scale))}
                onFocus={() => setHighlight(null)}
                onClick={() => playVideo(index)}
              />
            );
          })}
          {hotSpots.map((hotSpot, index) => (
            <HotSpotButtons
              // eslint-disable-next-line react/no-array-index-key -- a hot spot is its place in the list
              key={index}
              hotSpot={hotSpot}
              index={index}
              fit={fit}
              size={size}
              highlight={highlight}
              setHighlight={setHighlight}
              link={linkOf(hotSpot, pages, pageIndex, pageCount)}
              logData={{ itemId, itemPageId: page.item_page_id }}
              isPlaying={index === activeVoice}
              onPlay={(isPlaying) => {
                setActiveVideo(-1);
                setActiveVoice(isPlaying ? index : -1);
              }}
              goToIndex={goToIndex}
            />
          ))}
        </HotSpotLayer>
      </div>
    </div>
  );
}

/** The layer around it lets presses through. */
const FILM = { position: "absolute", zIndex: 2, pointerEvents: "auto" } as const;

const COMMENTING = ".qv-comment-box, .qv-btn-show-comment, .qv-btn-post-comment";

function linkOf(
  hotSpot: CompositeImageHotspot,
  pages: readonly ItemPageRecord[],
  pageIndex: number,
  pageCount: number,
): PageLink | undefined {
  const payload = findAction(hotSpot, "link");
  return payload && resolveLink(payload, pages, pageIndex, pageCount);
}
