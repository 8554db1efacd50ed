/*
 * Decides which objects of a page get a voice button, a link button or both, places them, and runs
 * the one voice player they share. Each render filters and places the objects anew, then draws a
 * group of buttons for each. The selection of the scene holds which voice is loaded, while local
 * state holds whose card and whose player are open and whether sound is heard. A press on a voice
 * button sets the first two of these for the player, which stays mounted but hidden when its
 * popover is closed.
 */
import type { FabricObject } from "fabric";
import { observer } from "mobx-react-lite";
import { useContext, useEffect, useRef, useState, type RefObject } from "react";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { getBestVariantForSize, SizeClassContext } from "../../design/layout/size_class";
import { canvasLinkUtils } from "../links/canvas_link_utils";
import { LINK_TYPE } from "../links/kivora_link";
import { webHref } from "../links/web_href";
import { isPictureOrVideo } from "../objects/object_types";
import { isObjectFitToCanvas, type Area, type Side } from "../scene/object_geometry";
import type { SceneCanvas } from "../scene/scene_canvas";
import type { SceneInputs } from "../scene/scene_inputs";
import { AudioPopoverSize } from "../styles/canvas_fonts";
import { BUTTON_SIZES } from "../styles/tool_button_styles";
import { AudioButton } from "./audio_button";
import { ButtonGroup, type ActionButtonRefs } from "./button_group";
import { LinkButton, type LinkTarget } from "./link_button";
import styles from "./object_buttons.module.css";
import { objectKey } from "./object_key";
import {
  placeActionPopover,
  placeAtBottom,
  placeBesideObject,
  type PlacedButtons,
} from "./place_action_buttons";

interface Props {
  scene: SceneCanvas;
  inputs: SceneInputs;
  objects: readonly FabricObject[];
  area: Area;
  /** Where the menu of the selected object stands. */
  contextMenuSide?: Side["side"];
  buttonRefs?: RefObject<ActionButtonRefs>;
}

interface ButtonsOfObject extends PlacedButtons {
  /**
   * The points are shared out by position: the link takes the first and the voice the last. With a
   * single button both are the same point.
   */
  object: FabricObject;
  size: number;
  isAtBottom: boolean;
}

const FILLS_CANVAS_WITHIN = { width: 100, height: 100 };

/** Beside each object with a voice or a link, the buttons that play and follow them. */
export const ObjectActionButtons = observer(function ObjectActionButtons({
  scene,
  inputs,
  objects,
  area,
  contextMenuSide,
  buttonRefs,
}: Props) {
  const sizeClass = useContext(SizeClassContext).size;
  const { playbackAudioObject } = scene.selection;
  const { screenRecordingState, VoicePlayer } = inputs;
  // Hiding clears this only if it still names the same object. When the pointer goes from one
  // button to the next, a late hide from the first therefore can't close the card of the second.
  const [linkObject, setLinkObject] = useState<FabricObject>();
  // Whose player popover is open. Clearing it hides the player without ending playback, which is
  // why it is kept apart from playbackAudioObject.
  const [playerObject, setPlayerObject] = useState<FabricObject>();
  // Handed to the player as playerRef. It is null until a player is mounted, so play() calls it
  // optionally.
  const player = useRef<{ play(): void }>(null);
  const [isHeard, setHeard] = useState(false);

  // No recording state at all counts as not recording.
  const isRecording = screenRecordingState !== undefined && !screenRecordingState.isOff();
  // The loaded voice is gone when its object has lost its audio or is no longer in the list.
  // Objects are compared by identity, so a copy of the object counts as another one.
  const isGone =
    playbackAudioObject !== null && (!playbackAudioObject.audioSrc || !objects.includes(playbackAudioObject));
  useEffect(() => {
    // Leaving playback changes the selection of the scene, so it happens in an effect and not
    // while rendering.
    if (isRecording || isGone) scene.selection.exitAudioPlayback();
  }, [scene, isRecording, isGone]);

  const isShown = scene.selection.shouldActionButtonsShow && !scene.selection.activeLabelIsEditing();
  // With no buttons placed, withPlayer is undefined too. Editing a label thus hides the player
  // together with the buttons, but doesn't unmount it.
  const placed = isShown ? placeButtons() : [];
  const withPlayer = placed.find(({ object }) => object === playbackAudioObject && object === playerObject);

  function placeButtons(): ButtonsOfObject[] {
    const { zoom } = scene.view.viewport.getVirtualDimensions();
    const { activeObject } = scene.selection;
    // Just the first picture or video that fills the canvas gets the row at the bottom. A second
    // one would get the very same points, so it is placed beside its object like the rest. The
    // flag starts afresh with each call, and the order of the objects decides.
    let hasFilling = false;
    const candidates = objects.filter(({ audioSrc, kivoraLink }) => audioSrc || kivoraLink);
    return candidates.flatMap((object) => {
      // Gives 0, 1 or 2. The filter above lets through anything with a kivoraLink, but
      // isObjectLinked has the last word: an object with such a link that isn't linked, and with
      // no voice, gives 0 and is dropped.
      const count = Number(Boolean(object.audioSrc)) + Number(canvasLinkUtils.isObjectLinked(object));
      if (!count) return [];
      const isAtBottom =
        !hasFilling &&
        isPictureOrVideo(object) &&
        isObjectFitToCanvas(object, inputs.dimensions, zoom, FILLS_CANVAS_WITHIN);
      hasFilling ||= isAtBottom;
      const sizes = isAtBottom ? BUTTON_SIZES.SECONDARY : BUTTON_SIZES.OBJECT;
      const size = getBestVariantForSize(sizes, sizeClass)!;
      const place = isAtBottom
        ? placeAtBottom({ count, size }, inputs.dimensions, inputs.showCaptionButtonInMoreMenu)
        : placeBesideObject(object, { count, size }, { area, activeObject, menuSide: contextMenuSide });
      return [{ object, size, isAtBottom, ...place }];
    });
  }

  function play(object: FabricObject): void {
    // While recording, a press explains itself with the pill, if there is one, and leaves the
    // playback state as it was.
    if (isRecording) {
      inputs.showAudioDisabledPill?.();
      return;
    }
    scene.selection.setPlaybackAudioObject(object);
    setPlayerObject(object);
    // Another voice may have paused it.
    player.current?.play();
  }

  function targetOf({ kivoraLink }: FabricObject): LinkTarget {
    // Needs an object with a link; the caller asks isObjectLinked first.
    const { type, destination, externalLinkDetails } = kivoraLink!;
    // An external link gives a copy of its details. For a page without details the result is {
    // pageId: null }, so the key is there even when the page isn't known.
    return type === LINK_TYPE.EXTERNAL
      ? { ...externalLinkDetails }
      : (inputs.getPageDetails?.(type, destination) ?? { pageId: null });
  }

  function follow(object: FabricObject, { pageId }: LinkTarget): void {
    const address = webHref(canvasLinkUtils.getLinkURL(object));
    // A known page wins over an address. With pageId null the address is tried, and if there is
    // none either, nothing happens.
    if (pageId) inputs.onGoToPage?.(pageId);
    else if (address) (inputs.followExternalLink ?? openURLInNewWindow)(address);
  }

  return (
    <div className={styles.layer}>
      {placed.map(({ object, points, side, size, isAtBottom }) => {
        const button = {
          size,
          isDisabled: scene.view.isDrawingOnCanvas,
          focusable: !scene.hasKeyboard,
        };
        const target = canvasLinkUtils.isObjectLinked(object) ? targetOf(object) : undefined;
        const linkPoint = points[0];
        // There is one player for all objects, so isHeard tells something only about the object
        // whose voice is loaded.
        const isPlaying = isHeard && object === playbackAudioObject;
        // Asks for the key, not its value: a page link with pageId null still gets the width and
        // paddings of a page link.
        const isPageLink = target !== undefined && "pageId" in target;
        return (
          <ButtonGroup key={objectKey(object)} object={object} buttonRefs={buttonRefs}>
            {object.audioSrc && (
              <AudioButton
                {...button}
                point={points.at(-1)!}
                object={object}
                isPlaying={isPlaying}
                isPlayerShown={object === withPlayer?.object}
                onPress={() => play(object)}
                // The player would cover the button that plays a paused one on.
                onReach={() => isPlaying && setPlayerObject(object)}
              />
            )}
            {target && (
              <LinkButton
                {...button}
                point={linkPoint}
                object={object}
                target={target}
                cardPlace={placeActionPopover(
                  { point: linkPoint, side, isAtBottom },
                  {
                    width: canvasLinkUtils.calculateLinkDetailWidth(sizeClass, target, isPageLink),
                    paddings: {
                      left: { paddingLeft: 10, paddingRight: isPageLink ? 0 : 40 },
                      right: { paddingLeft: 45, paddingRight: 10 },
                    },
                  },
                  area,
                )}
                isCardShown={object === linkObject}
                isFlashing={object === inputs.flashingLinkFabricObject}
                onShowCard={() => setLinkObject(object)}
                onHideCard={() => setLinkObject((shown) => (shown === object ? undefined : shown))}
                onFollow={() => follow(object, target)}
              />
            )}
          </ButtonGroup>
        );
      })}
      {playbackAudioObject?.audioSrc && VoicePlayer && (
        <VoicePlayer
          src={playbackAudioObject.audioSrc}
          logData={{
            origin: "Error on voice player in creative tools.",
            s3id: playbackAudioObject.audioSrc_S3id,
          }}
          playerRef={player}
          onPlay={() => setHeard(true)}
          onPause={() => setHeard(false)}
          onExit={() => scene.selection.exitAudioPlayback()}
          onHoverEnd={() => setPlayerObject(undefined)}
          onOutsideClick={() => setPlayerObject(undefined)}
          // Hidden, it plays on.
          style={
            withPlayer
              ? {
                  position: "absolute",
                  pointerEvents: "auto",
                  ...placeActionPopover(
                    { ...withPlayer, point: withPlayer.points.at(-1)! },
                    AudioPopoverSize,
                    area,
                  ),
                }
              : { display: "none" }
          }
        />
      )}
    </div>
  );
});
