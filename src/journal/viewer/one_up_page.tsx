import { useEffect, useEffectEvent, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { canvasLinkUtils, LinkDetailsCard, ObjectButton } from "../../canvas";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { loggingService } from "../../core/logging/logging_service";
import type { CompositeImageHotspot, ItemPageRecord } from "../../core/records/item";
import { FeatureFlagsContainer } from "../../core/store/containers";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/palette";
import { attachZoom } from "../../design/gestures/attach_zoom";
import { OutsideClick } from "../../design/overlays/outside_click";
import { fromWidth } from "../../design/layout/size_class";
import { ImageAssets } from "../../design/pictures/image_assets";
import { VideoPlayer, VoicePlayer } from "../../media";
import { boxStyle, buttonStyle, findAction, HotSpotLayer } from "./click_map_view";
import styles from "./click_map_view.module.css";
import type { FittedImage } from "./fit_image";
import {
  getButtonSize,
  getHotSpotBox,
  getVideoBox,
  leftOfOpened,
  placeButtons,
  VOICE_PLAYER_WIDTH,
  type ButtonPlace,
} from "./hot_spot_geometry";
import { PageImage } from "./page_image";
import { describeLink, followLink, resolveLink, type PageLink } from "./page_links";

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
  videoCaptionsMode?: unknown;
}

/** What is under the finger, or was reached with the keyboard. */
type Highlight = `${"audio" | "link"}${number}` | null;

/** A page by itself: it can be enlarged, and its films, voices and links work. */
export default function OneUpPage(props: OneUpPageProps) {
  const { itemId, page, pages, pageIndex, pageCount, fit, label, goToIndex, onVideoPlaying } = props;
  const [activeVideo, setActiveVideo] = useState(props.activePayloadIndex ?? -1);
  const [activeVoice, setActiveVoice] = useState(-1);
  const [highlight, setHighlight] = useState<Highlight>(null);
  const video = useRef<HTMLVideoElement>(null);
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

  const playVideo = (index: number) => {
    // Phones let a press start a film only while it lasts.
    flushSync(() => {
      setActiveVoice(-1);
      setHighlight(null);
      setActiveVideo(index);
    });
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
    <FeatureFlagsContainer featureFlags={{ videoCaptionsMode: props.videoCaptionsMode }}>
      <div ref={zoom.box} className={styles.zoomBox}>
        <div ref={zoom.content} className={styles.zoomContent}>
          <PageImage itemId={itemId} page={page} src={page.composite_image_url} fit={fit} alt={label} />
          <HotSpotLayer fit={fit}>
            {hotSpots.map((hotSpot, index) => {
              const film = findAction(hotSpot, "video");
              if (!film) return null;
              const logData = {
                ...{ itemId, itemPageId: page.item_page_id, assetS3Id: film.videoSrc_S3id },
                origin: "Error on video element in collection feed item",
              };
              const { width, height, ...box } = getVideoBox(hotSpot, fit.scale);
              return index === activeVideo ? (
                <VideoPlayer
                  // eslint-disable-next-line react/no-array-index-key -- a hot spot is its place in the list
                  key={index}
                  videoRef={video}
                  src={film.videoSrc ?? ""}
                  captions={film.captions}
                  isTranscoding={film.is_transcoding}
                  autoPlay
                  width={width}
                  height={height}
                  angle={box.angle}
                  style={{ position: "absolute", zIndex: 2, ...boxStyle({ width, height, ...box }) }}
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
              <Buttons
                // eslint-disable-next-line react/no-array-index-key -- a hot spot is its place in the list
                key={index}
                {...{ hotSpot, index, fit, size, highlight, setHighlight }}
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
    </FeatureFlagsContainer>
  );
}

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

interface ButtonsProps {
  hotSpot: CompositeImageHotspot;
  index: number;
  fit: FittedImage;
  size: number;
  link?: PageLink;
  logData: Record<string, unknown>;
  highlight: Highlight;
  setHighlight: (highlight: Highlight) => void;
  isPlaying: boolean;
  onPlay: (isPlaying: boolean) => void;
  goToIndex: (index: number) => void;
}

/** The voice and the link of one object. */
function Buttons(props: ButtonsProps) {
  const { hotSpot, index, fit, size, link, logData, highlight, setHighlight, isPlaying, onPlay } = props;
  const voice = findAction(hotSpot, "audio");
  if (!voice && !link) return null;
  const cardWidth = link
    ? canvasLinkUtils.calculateLinkDetailWidth(fromWidth(fit.width), link, link.url === undefined)
    : 0;
  const places = placeButtons(hotSpot, fit, {
    count: voice && link ? 2 : 1,
    size,
    openWidth: Math.max(cardWidth, voice ? VOICE_PLAYER_WIDTH : 0),
  });
  const [voiceId, linkId]: Highlight[] = [`audio${index}`, `link${index}`];
  const clear = () => setHighlight(null);
  return (
    <>
      {link && (
        <LinkButton
          {...{ link, size, cardWidth }}
          place={places[0]!}
          isOpen={highlight === linkId}
          onReach={() => setHighlight(linkId)}
          onLeave={clear}
          onFollow={() => followLink(link, props.goToIndex)}
        />
      )}
      {voice && (
        <VoiceButton
          place={places.at(-1)!}
          size={size}
          src={voice.audioSrc ?? ""}
          logData={logData}
          isOpen={highlight === voiceId}
          isPlaying={isPlaying}
          onReach={() => setHighlight(voiceId)}
          onLeave={clear}
          onPlay={onPlay}
        />
      )}
    </>
  );
}

interface OpeningButtonProps {
  place: ButtonPlace;
  size: number;
  isOpen: boolean;
  /** By mouse or keyboard. */
  onReach: () => void;
  onLeave: () => void;
}

interface VoiceButtonProps extends OpeningButtonProps {
  src: string;
  logData: Record<string, unknown>;
  isPlaying: boolean;
  onPlay: (isPlaying: boolean) => void;
}

/** The voice goes on while the pointer is away; its player is only to be seen beside the pointer. */
function VoiceButton(props: VoiceButtonProps) {
  const { place, size, src, logData, isOpen, isPlaying, onReach, onLeave, onPlay } = props;
  const end = () => {
    onLeave();
    onPlay(false);
  };
  return (
    <div
      className={isOpen ? styles.open : undefined}
      onPointerEnter={() => isPlaying && onReach()}
      onPointerLeave={({ pointerType }) => pointerType === "mouse" && onLeave()}
    >
      <ButtonBase
        testId=":follow-audio"
        aria-label="Listen to audio"
        className={styles.button}
        style={buttonStyle(place, size)}
        onFocus={onReach}
        onClick={() => {
          onReach();
          onPlay(true);
        }}
      >
        <RoundButton size={size} icon={ImageAssets.Icons.audio_black} isActive={isPlaying} />
      </ButtonBase>
      {isPlaying && (
        <VoicePlayer
          src={src}
          autoPlay
          logData={{ ...logData, assetS3Id: src, origin: "Error on audio element in collection feed item" }}
          onExit={end}
          onOutsideClick={onLeave}
          style={{
            position: "absolute",
            left: leftOfOpened(place, size, VOICE_PLAYER_WIDTH),
            top: place.y,
            width: VOICE_PLAYER_WIDTH,
            transform: "translateY(-50%)",
            visibility: isOpen ? "visible" : "hidden",
            pointerEvents: "auto",
          }}
        />
      )}
    </div>
  );
}

interface LinkButtonProps extends OpeningButtonProps {
  link: PageLink;
  cardWidth: number;
  onFollow: () => void;
}

/** First it tells where it leads, then it goes there. */
function LinkButton(props: LinkButtonProps) {
  const { place, size, link, cardWidth, isOpen, onReach, onLeave, onFollow } = props;
  const [near, far] = [size + 10, 10];
  return (
    <OutsideClick
      className={isOpen ? styles.open : undefined}
      disabled={!isOpen}
      onOutsideClick={onLeave}
      onPointerEnter={({ pointerType }) => pointerType === "mouse" && onReach()}
      onPointerLeave={({ pointerType }) => pointerType === "mouse" && onLeave()}
    >
      {isOpen && (
        <LinkDetailsCard
          linkDetails={link}
          calculatedStyles={{
            left: leftOfOpened(place, size, cardWidth),
            top: place.y,
            width: cardWidth,
            transform: "translateY(-50%)",
            paddingLeft: place.opensLeft ? far : near,
            paddingRight: place.opensLeft ? near : far,
          }}
        />
      )}
      <ButtonBase
        testId=":follow-link"
        aria-label={describeLink(link)}
        className={styles.button}
        style={buttonStyle(place, size)}
        // A press brings the focus too, and must not count twice.
        onFocus={({ target }) => target.matches(":focus-visible") && onReach()}
        onClick={() => {
          if (!isOpen) return onReach();
          onLeave();
          return onFollow();
        }}
      >
        <RoundButton size={size} icon={ImageAssets.Icons.link_black} isActive={isOpen} />
      </ButtonBase>
    </OutsideClick>
  );
}

function RoundButton({ size, icon, isActive }: { size: number; icon: string; isActive: boolean }) {
  return (
    <ObjectButton
      buttonSize={size}
      position={{ x: size / 2, y: size / 2 }}
      imageSrc={icon}
      isActive={isActive}
    />
  );
}

/** Two fingers, a double tap or a double click enlarge the page, unless all of the screen is enlarged already. */
function useZoom(onZoomed: (isZoomed: boolean) => void) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const tell = useEffectEvent(onZoomed);
  useEffect(() => {
    let detach: (() => void) | undefined;
    const follow = () => {
      const isScreenZoomed = (visualViewport?.scale ?? 1) > 1;
      if (isScreenZoomed === !detach) return;
      if (detach) end();
      else detach = attachZoom(box.current!, content.current!, (isZoomed) => tell(isZoomed));
    };
    const page = content.current!;
    const end = () => {
      detach?.();
      detach = undefined;
      page.style.transform = "";
      tell(false);
    };
    follow();
    visualViewport?.addEventListener("resize", follow);
    return () => {
      visualViewport?.removeEventListener("resize", follow);
      end();
    };
  }, []);
  return { box, content };
}
