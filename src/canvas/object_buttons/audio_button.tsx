/*
 * Draws the round button that plays an object's sound, with a border around the object while it is
 * reached or its player is open. Playback is the parent's: it passes in isPlaying and
 * isPlayerShown and is told of presses and of the button being reached. Only the hover state is
 * kept here.
 */
import type { FabricObject } from "fabric";
import { useState } from "react";
import { Pressable } from "../../design/kit/pressable";
import { ImageAssets } from "../../design/pictures/image_assets";
import { buttonBox, hitSlop, type ButtonProps } from "./button_box";
import { ObjectBorder } from "./object_border";
import { ObjectButton } from "./object_button";
import styles from "./object_buttons.module.css";

interface Props extends ButtonProps {
  object: FabricObject;
  /**
   * Highlights the icon like hovering does, but doesn't bring up the border; isPlayerShown does
   * that.
   */
  isPlaying: boolean;
  isPlayerShown: boolean;
  onPress: () => void;
  /** The pointer or the keyboard has come to the button. */
  onReach: () => void;
}

/** Plays the voice of an object. */
export function AudioButton({ object, isPlaying, isPlayerShown, onPress, onReach, ...button }: Props) {
  // Set by keyboard focus as well as by the pointer, so both show the border and the highlight.
  const [isHovered, setHovered] = useState(false);
  // onReach runs on hover and again on focus, so it may be called twice before the button is left.
  const reach = () => {
    setHovered(true);
    onReach();
  };
  const leave = () => setHovered(false);
  return (
    <>
      {(isHovered || isPlayerShown) && <ObjectBorder fabricObject={object} />}
      <Pressable
        testID=":audio-action-button"
        accessibilityLabel="Play Audio"
        isDisabled={button.isDisabled}
        focusable={button.focusable}
        className={styles.button}
        style={buttonBox(button)}
        hitSlop={hitSlop(button)}
        onPress={onPress}
        onHoverStart={reach}
        onHoverEnd={leave}
        onFocus={reach}
        onBlur={leave}
      >
        {(state) => (
          <ObjectButton
            buttonSize={button.size}
            position={{ x: button.size / 2, y: button.size / 2 }}
            imageSrc={ImageAssets.Icons.audio_black}
            isHovered={isHovered || isPlaying}
            isActive={state === "active"}
          />
        )}
      </Pressable>
    </>
  );
}
