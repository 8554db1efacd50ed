/*
 * Draws the round buttons for the voice and the link of an object on a page, and what opens beside
 * them: a player or a card. The owner holds the highlight and whether the voice is playing, and
 * the buttons ask for changes through callbacks. Since the highlight is a single value, reaching
 * one button closes whichever was open before. A link is followed only once its card is open,
 * while a voice starts with the first press and goes on when its player is hidden.
 */
import { useRef, useState } from "react";
import { canvasLinkUtils, LinkDetailsCard, ObjectButton } from "../../canvas";
import type { CompositeImageHotspot } from "../../core/records/item";
import { ButtonBase } from "../../design/core/button_base";
import { OutsideClick } from "../../design/overlays/outside_click";
import { fromWidth } from "../../design/layout/size_class";
import { ImageAssets } from "../../design/pictures/image_assets";
import { VoicePlayer } from "../../media";
import { buttonStyle, findAction } from "./click_map_view";
import styles from "./click_map_view.module.css";
import type { FittedImage } from "./fit_image";
import { leftOfOpened, placeButtons, VOICE_PLAYER_WIDTH, type ButtonPlace } from "./hot_spot_geometry";
import { describeLink, followLink, type PageLink } from "./page_links";

/** What is under the finger, or was reached with the keyboard. */
export type Highlight = `${"audio" | "link"}${number}` | null;

interface HotSpotButtonsProps {
  hotSpot: CompositeImageHotspot;
  index: number;
  fit: FittedImage;
  size: number;
  link?: PageLink;
  logData: Record<string, unknown>;
  highlight: Highlight;
  setHighlight: (highlight: Highlight) => void;
  /**
   * True for as long as the player is to exist, even while the voice is paused.
   */
  isPlaying: boolean;
  onPlay: (isPlaying: boolean) => void;
  goToIndex: (index: number) => void;
}

/** The voice and the link of one object. */
export function HotSpotButtons(props: HotSpotButtonsProps) {
  const { hotSpot, index, fit, size, link, logData, highlight, setHighlight, isPlaying, onPlay } = props;
  const voice = findAction(hotSpot, "audio");
  // An object that has only a film, for example, gets no buttons here.
  if (!voice && !link) return null;
  const cardWidth = link
    ? canvasLinkUtils.calculateLinkDetailWidth(fromWidth(fit.width), link, link.url === undefined)
    : 0;
  // Both buttons are placed for the wider of the two things that may open, so they agree on the
  // room they need.
  const places = placeButtons(hotSpot, fit, {
    count: voice && link ? 2 : 1,
    size,
    openWidth: Math.max(cardWidth, voice ? VOICE_PLAYER_WIDTH : 0),
  });
  // For index 2 these are audio2 and link2. The link takes the first place and the voice the last,
  // which is the same place when only one of them is there.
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
  /**
   * Closes what is open, but stops no voice.
   */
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
  // Empty until the player is drawn, so the very first press finds nothing to call play on.
  const player = useRef<{ play(): void }>(null);
  // Follows the player's own play and pause. The state outlives the player, so the button asks for
  // isPlaying as well before it shows itself active.
  const [isHeard, setHeard] = useState(false);
  // Leaving the player for good both closes it and removes it. A click outside only closes it: the
  // player is hidden rather than taken away, or the sound would stop.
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
          // Focus alone would not do: a button that already has it gets no new focus event, and a
          // press must still bring back a hidden player.
          onReach();
          onPlay(true);
          // Another voice may have paused it.
          player.current?.play();
        }}
      >
        <RoundButton size={size} icon={ImageAssets.Icons.audio_black} isActive={isPlaying && isHeard} />
      </ButtonBase>
      {isPlaying && (
        <VoicePlayer
          playerRef={player}
          src={src}
          onPlay={() => setHeard(true)}
          onPause={() => setHeard(false)}
          logData={{ ...logData, assetS3Id: src, origin: "Error on audio element in collection feed item" }}
          onExit={end}
          onOutsideClick={onLeave}
          style={{
            position: "absolute",
            left: leftOfOpened(place, size, VOICE_PLAYER_WIDTH),
            top: place.y,
            width: VOICE_PLAYER_WIDTH,
            // The button stays at its end, or before it.
            paddingLeft: place.opensLeft ? 0 : size + 5,
            paddingRight: place.opensLeft ? size - 10 : 0,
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
  // A mouse opens the card by entering, so its first click already follows the link. A finger does
  // not, so its first tap opens the card and the second one follows. With the keyboard, focus
  // opens the card and a press follows.
  const { place, size, link, cardWidth, isOpen, onReach, onLeave, onFollow } = props;
  // The card reaches under the button, so its text keeps clear on that side: a button of 40 gives
  // 50 there and 10 at the far end. The sides swap when the card opens to the left.
  const [near, far] = [size + 10, 10];
  // Closes the card first, since following the link may turn the page.
  const follow = () => {
    onLeave();
    onFollow();
  };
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
          onPress={follow}
          calculatedStyles={{
            cursor: "pointer",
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
        onClick={isOpen ? follow : onReach}
      >
        <RoundButton size={size} icon={ImageAssets.Icons.link_black} isActive={isOpen} />
      </ButtonBase>
    </OutsideClick>
  );
}

/**
 * The button around it already carries the place on the page, so the picture is set at the middle
 * of that button: 20 and 20 for a size of 40.
 */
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
