/*
 * Draws a button with a picture and words that change together with the state `Pressable` hands to
 * its child function. A single table holds the picture and the colour for each state, and hover or
 * disabled values that are left out fall back to the plain ones.
 */
import type { ComponentProps } from "react";
import { Pressable, type InteractionState, type PressableProps } from "./pressable";
import { Text } from "./text";
import { Image, type ImageProps } from "../layout/image";
import { StyleSheet } from "../layout/style_sheet";
import { Spacer } from "../layout/view";
import { Colors } from "../theme/colors";

interface ToolTextButtonProps extends Omit<PressableProps, "children"> {
  imageSrc: string;
  imageHoverSrc?: string;
  imageDisabledSrc?: string;
  imageProps?: Partial<ImageProps>;
  /** Room between picture and words. */
  spacerWidth?: number;
  text: string;
  textColor?: string;
  textHoverColor?: string;
  textDisabledColor?: string;
  textProps?: ComponentProps<typeof Text>;
}

const styles = StyleSheet.create({ row: { flexDirection: "row", alignItems: "center" } });

export function ToolTextButton({
  imageSrc,
  imageHoverSrc = imageSrc,
  imageDisabledSrc = imageSrc,
  imageProps,
  spacerWidth,
  text,
  textColor = Colors.black,
  textHoverColor = textColor,
  textDisabledColor = textColor,
  textProps,
  style,
  ...props
}: ToolTextButtonProps) {
  const plain = { source: imageSrc, color: textColor };
  const touched = { source: imageHoverSrc, color: textHoverColor };
  // The `Record` type makes the compiler demand an entry for each state, so a new
  // `InteractionState` can't go without a look.
  const looks: Record<InteractionState, typeof plain> = {
    inactive: plain,
    looksDisabledButPressable: plain,
    hover: touched,
    active: touched,
    disabled: { source: imageDisabledSrc, color: textDisabledColor },
  };
  // A colour in `textProps.style` comes after the state's own and so holds in every state. A
  // `spacerWidth` of 0 still draws a `Spacer`; only undefined leaves it out.
  return (
    <Pressable {...props} style={[styles.row, style]}>
      {(state) => (
        <>
          <Image resizeMode="contain" {...imageProps} source={looks[state].source} />
          {spacerWidth !== undefined && <Spacer width={spacerWidth} />}
          <Text {...textProps} style={[{ color: looks[state].color }, textProps?.style]}>
            {text}
          </Text>
        </>
      )}
    </Pressable>
  );
}
